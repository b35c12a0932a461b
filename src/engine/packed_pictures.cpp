#include "engine/packed_pictures.h"

#include "engine/assets.h"
#include "engine/format.h"
#include "engine/guard.h"

namespace engine {
namespace {

// Splits text into words, three times as fast as standard streams. Speed matters here, because the splash
// picture can't be shown until the index has been read.
class WordReader {
 public:
  explicit WordReader(std::string_view text) : _rest(text) {}
  // Returns the text up to the next `end`, or the rest if there is none; empty if nothing is left.
  std::string_view Next(char end = ' ') {
    const size_t length = std::min(_rest.find(end), _rest.size());
    const std::string_view word = _rest.substr(0, length);
    _rest.remove_prefix(std::min(length + 1, _rest.size()));
    return word;
  }
  bool AtEnd() const { return _rest.empty(); }
  // Reads several numbers. Returns false if one of them is invalid.
  template <class... Numbers>
  bool Read(Numbers&... numbers) {
    return (ReadOne(numbers) && ...);
  }

 private:
  template <class Number>
  bool ReadOne(Number& number) {
    const auto read = ToNumber<Number>(Next());
    number = read.value_or(number);
    return read.has_value();
  }
  std::string_view _rest;
};

}  // namespace

PackedPages PackedPages::Read(const std::string& set) {
  PackedPages packed;
  const auto index = ReadAsset("pictures/" + set + "/index.txt");
  if (!index) {
    ReportFailure("Pictures", "the packed pictures are missing: " + set);
    return packed;
  }
  for (WordReader lines(*index); !lines.AtEnd();) {
    const std::string_view line = lines.Next('\n');
    WordReader reader(line);
    const std::string name(reader.Next());
    bool readable = false;
    if (name == "page" || name == "alone") {
      Page& page = packed.Pages.emplace_back();
      page.IsStandalone = name == "alone";
      page.File = reader.Next();
      readable = reader.Read(page.Size.Width, page.Size.Height);
    } else {
      Entry& entry = packed.Pictures.emplace_back();
      entry.Name = name;
      entry.Page = int(packed.Pages.size()) - 1;
      PixelRect& area = entry.Area;
      Rect& edges = entry.Bounds;
      Margins& margins = entry.Margins;
      readable = reader.Read(area.X, area.Y, area.Width, area.Height, edges.Min.x, edges.Min.y, edges.Max.x,
                             edges.Max.y, entry.Size.x, entry.Size.y) &&
                 (reader.AtEnd() || reader.Read(margins.Left, margins.Right, margins.Top, margins.Bottom));
    }
    if (!readable) ReportFailure("Pictures", "invalid line in the index: " + std::string(line));
  }
  return packed;
}

}  // namespace engine
