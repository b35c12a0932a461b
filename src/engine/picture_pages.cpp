#include "engine/picture_pages.h"

#include <chrono>

#include "engine/assets.h"
#include "engine/guard.h"

namespace engine {
namespace {

constexpr uint32_t FramesUnused = 300;

// Rotates the hue and scales saturation and brightness, by a linear transformation of the colours.
Image ChangeColors(Image image, const PictureInfo& how) {
  const float c = std::cos(how.Hue * DegreesToRadians), s = std::sin(how.Hue * DegreesToRadians);
  const glm::mat3 luma(0.299f, 0.299f, 0.299f, 0.587f, 0.587f, 0.587f, 0.114f, 0.114f, 0.114f);
  const glm::mat3 quarter(0.168f, -0.328f, 1.25f, 0.330f, 0.035f, -1.05f, -0.497f, 0.292f, -0.203f);
  const glm::mat3 turn = luma + c * (glm::mat3(1) - luma) + s * quarter;
  const glm::mat3 change = how.Brightness * (luma + how.Saturation * (turn - luma));
  for (size_t i = 0; i < image.Pixels.size(); i += 4) {
    uint8_t* pixel = &image.Pixels[i];
    const Vec3 color = change * Vec3(pixel[0], pixel[1], pixel[2]);
    for (int channel = 0; channel < 3; ++channel)
      pixel[channel] = uint8_t(std::clamp(color[channel] + 0.5f, 0.0f, float(pixel[3])));
  }
  return image;
}

const char* SetFor(PixelSize window) { return IsSmallScreen(window) ? "half" : "full"; }

std::string PathOf(const std::string& set, const std::string& file) {
  return (AssetsFolder() / "pictures" / set / (file + ".qoi")).string();
}

std::future<std::optional<Image>> BeginToRead(const std::string& path) {
  return std::async(std::launch::async, Image::Load, path, true);
}

}  // namespace

PicturePages::Early PicturePages::ReadEarly(const std::vector<std::string>& names, PixelSize window) {
  Early early;
  for (const std::string& name : names) {
    const std::string path = engine::PathOf(SetFor(window), name);
    early[path] = BeginToRead(path);
  }
  return early;
}

void PicturePages::Take(Early early) {
  for (File& file : _files)
    if (auto found = early.find(PathOf(file)); found != early.end()) file.Read = std::move(found->second);
}

PicturePages::PicturePages(Renderer& renderer) : _renderer(renderer), _set(SetFor(renderer.WindowSize())) {
  const PackedPages packed = PackedPages::Read(_set);
  for (const PackedPages::Page& page : packed.Pages) _files.push_back({page});
  for (const PackedPages::Entry& entry : packed.Pictures) {
    const size_t number = Picture(entry.Name).Number();
    if (number >= _places.size()) _places.resize(number + 1);
    const PackedPages::Page& page = packed.Pages[size_t(entry.Page)];
    const Vec2 size(page.Size.Width, page.Size.Height);
    const PixelRect& place = entry.Place;
    PagePart part;
    part.Pixels = place;
    part.Min = Vec2(place.X, place.Y) / size;
    part.Max = Vec2(place.X + place.Width, place.Y + place.Height) / size;
    _places[number] = {part, entry.Edges, entry.Size, entry.Margins, entry.Page};
    if (entry.Name == "ui/plain") _white = number;
  }
}

const PicturePages::Place& PicturePages::Get(Picture picture) {
  const size_t number = picture.Number();
  if (number >= _places.size()) _places.resize(number + 1);
  Place& place = _places[number];
  if (place.File < 0) {
    Make(picture, place);
    return place;
  }
  File& file = _files[size_t(place.File)];
  file.LastUse = _frame;
  if (file.Pixels == Texture::None) LoadFile(file);
  place.Part.Page = file.Pixels;
  return place;
}

PagePart PicturePages::White() const {
  if (!_white) return {};
  const Place& place = _places[_white];
  const Vec2 middle = (place.Part.Min + place.Part.Max) / 2.0f;
  return {_files[size_t(place.File)].Pixels, {}, middle, middle};
}

std::string PicturePages::PathOf(const File& file) const { return engine::PathOf(_set, file.Page.File); }

void PicturePages::ReadAhead(Picture picture) {
  const int number = picture.Number() < _places.size() ? _places[picture.Number()].File : -1;
  if (number < 0 || !_renderer.HasPixels()) return;
  File& file = _files[size_t(number)];
  file.LastUse = _frame;
  if (file.Pixels == Texture::None && !file.Read.valid()) file.Read = BeginToRead(PathOf(file));
}

void PicturePages::LoadFile(File& file) {
  if (!_renderer.HasPixels()) {
    file.Pixels = _renderer.CreatePage(file.Page.Size);
    return;
  }
  const auto image = file.Read.valid() ? file.Read.get() : Image::Load(PathOf(file), true);
  if (!image) ReportFailure("Pictures", "cannot read " + PathOf(file));
  file.Pixels = image ? _renderer.CreatePage(*image) : _renderer.CreatePage(file.Page.Size);
}

// Loads a picture that isn't on a packed page: one that was created at runtime, or a copy in other colours.
void PicturePages::Make(Picture picture, Place& place) {
  const PictureInfo& info = picture.Info();
  place.Size = info.Size;
  place.Margins = info.Margins;
  place.LastUse = _frame;
  if (info.Own && place.Version != info.Version) {
    const Image& image = *info.Own;
    if (place.Part.Page == Texture::None) _ownPages.push_back(picture.Number());
    _renderer.Destroy(place.Part.Page);
    place.Version = info.Version;
    place.Edges = {info.Size * -0.5f, info.Size * 0.5f};
    place.Part = {_renderer.CreatePage(image), {0, 0, image.Width, image.Height}, {0, 0}, {1, 1}};
  } else if (info.Original && place.Part.Page == Texture::None) {
    // The original has a lower number than its copy, so _places doesn't grow here, and `place` stays valid.
    const Place& original = Get(info.Original);
    place.Edges = original.Edges;
    place.Part =
        _made.Add(_renderer, ChangeColors(_renderer.Read(original.Part.Page, original.Part.Pixels), info));
  }
}

void PicturePages::WarmUp() {
  for (File& file : _files) {
    if (file.Page.Alone || file.Pixels != Texture::None) continue;
    if (!file.Read.valid())
      file.Read = BeginToRead(PathOf(file));
    else if (file.Read.wait_for(std::chrono::seconds(0)) == std::future_status::ready)
      return LoadFile(file);
  }
}

bool PicturePages::IsUnused(uint32_t lastUse) const { return _frame - lastUse >= FramesUnused; }

void PicturePages::Trim() {
  ++_frame;
  for (File& file : _files) {
    if (!file.Page.Alone || !IsUnused(file.LastUse)) continue;
    _renderer.Destroy(std::exchange(file.Pixels, Texture::None));
    file.Read = {};
  }
  std::erase_if(_ownPages, [this](size_t number) {
    Place& place = _places[number];
    if (!IsUnused(place.LastUse)) return false;
    Drop(place);
    return true;
  });
}

// Unloads a picture that was created at runtime.
void PicturePages::Drop(Place& place) {
  _renderer.Destroy(std::exchange(place.Part.Page, Texture::None));
  place.Version = 0;
}

void PicturePages::Forget() {
  for (File& file : _files) _renderer.Destroy(std::exchange(file.Pixels, Texture::None));
  for (size_t number : std::exchange(_ownPages, {})) Drop(_places[number]);
  for (Place& place : _places)
    if (place.File < 0) _made.Remove(_renderer, std::exchange(place.Part, {}));
}

int PicturePages::LoadedPages() const {
  const auto files =
      std::count_if(_files.begin(), _files.end(), [](auto& f) { return f.Pixels != Texture::None; });
  return int(files) + int(_ownPages.size());
}

}  // namespace engine
