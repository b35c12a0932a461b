#include "engine/picture.h"

#include "engine/guard.h"
#include "engine/per_run.h"

namespace engine {
namespace {

constexpr float PixelsPerUnit = 128;

// All known pictures. Their ids stay the same until the run ends; 0 stands for no picture.
struct PictureTable {
  std::vector<std::unique_ptr<PictureInfo>> Infos;
  std::map<std::string, uint32_t, std::less<>> Ids;
  size_t PackedCount = 0;  // all later pictures were created at runtime

  uint32_t Add(PictureInfo info) {
    const uint32_t number = uint32_t(Infos.size());
    Ids[info.Name] = number;
    Infos.push_back(std::make_unique<PictureInfo>(std::move(info)));
    return number;
  }
  uint32_t FindOrAdd(std::string_view name) {
    const auto known = Ids.find(name);
    return known == Ids.end() ? Add({.Name = std::string(name)}) : known->second;
  }
};

std::unique_ptr<PictureTable>& Storage() {
  static std::unique_ptr<PictureTable> table;
  return table;
}

// Returns the table of all pictures. The first call reads the names and sizes of the packed ones.
PictureTable& Pictures() {
  std::unique_ptr<PictureTable>& table = Storage();
  if (table) return *table;
  table = std::make_unique<PictureTable>();
  table->Add({});  // id 0, for no picture
  for (PackedPages::Entry& entry : PackedPages::Read("full").Pictures)
    table->Add({.Name = std::move(entry.Name), .Size = entry.Size, .Margins = entry.Margins});
  table->PackedCount = table->Infos.size();
  return *table;
}

// Called when the game shuts down. Removes the pictures that were created at runtime, and keeps the packed
// ones for another run in the same process. If no packed pictures were found, the next run looks for them
// again.
void ClearRuntimePictures() {
  std::unique_ptr<PictureTable>& table = Storage();
  if (!table) return;
  if (table->PackedCount <= 1) return table.reset();
  for (size_t i = table->PackedCount; i < table->Infos.size(); ++i) table->Ids.erase(table->Infos[i]->Name);
  table->Infos.resize(table->PackedCount);
}
const bool registered = (detail::RegisterReset(ClearRuntimePictures), true);

Image Checkerboard() {
  Image image(128, 128);
  for (int y = 0; y < image.Height; ++y)
    for (int x = 0; x < image.Width; ++x) {
      const bool odd = (x / 16 + y / 16) % 2;
      const uint8_t pixel[] = {uint8_t(odd ? 255 : 0), 0, uint8_t(odd ? 255 : 0), 255};
      std::copy(pixel, pixel + 4, image.At(x, y));
    }
  return image;
}

}  // namespace

Picture::Picture(std::string_view name) {
  const auto& ids = Pictures().Ids;
  if (const auto found = ids.find(name); found != ids.end()) {
    _id = found->second;
  } else if (!name.empty()) {
    ReportFailure("Pictures", "no picture \"" + std::string(name) + "\"");
    *this = FromImage(name, Checkerboard());
  }
}

Picture Picture::FromImage(std::string_view name, Image image) {
  const Picture picture(Pictures().FindOrAdd(name));
  PictureInfo& info = *Pictures().Infos[picture._id];
  info.Size = Vec2(image.Width, image.Height) / PixelsPerUnit;
  info.RuntimeImage = std::make_unique<const Image>(std::move(image));
  ++info.Version;
  return picture;
}

bool Picture::Exists(std::string_view name) { return Pictures().Ids.contains(name); }

const PictureInfo& Picture::Info() const { return *Pictures().Infos[_id]; }
const std::string& Picture::Name() const { return Info().Name; }
Vec2 Picture::Size() const { return Info().Size; }
const Margins& Picture::Margins() const { return Info().Margins; }

Picture Picture::Grey() const {
  if (!_id) return {};
  std::string name = Name() + "#grey";
  PictureTable& table = Pictures();
  if (const auto found = table.Ids.find(name); found != table.Ids.end()) return Picture(found->second);
  return Picture(
      table.Add({.Name = std::move(name), .Size = Size(), .Margins = Margins(), .Original = *this}));
}

bool ReadField(const Value& value, Picture& field) {
  const std::string& name = value.AsString();
  if (!name.empty() && !Picture::Exists(name)) return false;
  field = Picture(name);
  return value.IsString();
}

}  // namespace engine
