#include "engine/packed_pictures.h"

#include <sstream>

#include "engine/assets.h"
#include "engine/guard.h"

namespace engine {

PackedPages PackedPages::Read(const std::string& set) {
  PackedPages packed;
  const auto index = ReadAsset("pictures/" + set + "/index.txt");
  if (!index) {
    ReportFailure("Pictures", "the packed pictures are missing: " + set);
    return packed;
  }
  std::istringstream lines(*index);
  for (std::string line; std::getline(lines, line);) {
    std::istringstream fields(line);
    std::string name;
    fields >> name;
    if (name == "page" || name == "alone") {
      Page& page = packed.Pages.emplace_back();
      page.Alone = name == "alone";
      fields >> page.File >> page.Size.Width >> page.Size.Height;
      continue;
    }
    Entry& entry = packed.Pictures.emplace_back();
    entry.Name = name;
    entry.Page = int(packed.Pages.size()) - 1;
    fields >> entry.Place.X >> entry.Place.Y >> entry.Place.Width >> entry.Place.Height >>
        entry.Edges.Min.x >> entry.Edges.Min.y >> entry.Edges.Max.x >> entry.Edges.Max.y >> entry.Size.x >>
        entry.Size.y;
    Margins& margins = entry.Margins;
    if (!fields) ReportFailure("Pictures", "unreadable line in the index: " + line);
    fields >> margins.Left >> margins.Right >> margins.Top >> margins.Bottom;
  }
  return packed;
}

}  // namespace engine
