#include "engine/picture_pages.h"

#include <chrono>

#include "engine/assets.h"
#include "engine/guard.h"

namespace engine {
namespace {

constexpr uint32_t MaxUnusedFrames = 300;

// Replaces each colour by a grey of the same brightness.
Image ToGrey(Image image) {
  for (size_t i = 0; i < image.Pixels.size(); i += 4) {
    uint8_t* pixel = &image.Pixels[i];
    const float grey = 0.299f * pixel[0] + 0.587f * pixel[1] + 0.114f * pixel[2];
    std::fill_n(pixel, 3, uint8_t(std::min(grey + 0.5f, float(pixel[3]))));
  }
  return image;
}

TextureRegion RegionOf(const PixelRect& area, PixelSize page) {
  const Vec2 size(page.Width, page.Height);
  return {.Pixels = area,
          .Min = Vec2(area.X, area.Y) / size,
          .Max = Vec2(area.X + area.Width, area.Y + area.Height) / size};
}

const char* PictureSetFor(PixelSize window) { return IsSmallScreen(window) ? "half" : "full"; }

std::string PathOf(const std::string& set, const std::string& file) {
  return (AssetsFolder() / "pictures" / set / (file + ".qoi")).string();
}

std::future<std::optional<Image>> LoadAsync(const std::string& path) {
  return std::async(std::launch::async, Image::Load, path);
}

}  // namespace

PicturePages::PreloadedImages PicturePages::StartPreload(const std::vector<std::string>& names,
                                                         PixelSize window) {
  PreloadedImages preloaded;
  for (const std::string& name : names) {
    const std::string path = engine::PathOf(PictureSetFor(window), name);
    preloaded[path] = LoadAsync(path);
  }
  return preloaded;
}

void PicturePages::AddPreloaded(PreloadedImages preloaded) {
  for (File& file : _files)
    if (auto found = preloaded.find(PathOf(file)); found != preloaded.end())
      file.PendingImage = std::move(found->second);
}

PicturePages::PicturePages(Renderer& renderer)
    : _renderer(renderer), _set(PictureSetFor(renderer.WindowSize())), _greyPages(renderer, 1024) {
  const PackedPages packed = PackedPages::Read(_set);
  for (const PackedPages::Page& page : packed.Pages) _files.push_back({page});
  for (const PackedPages::Entry& entry : packed.Pictures) {
    const size_t id = Picture(entry.Name).Id();
    if (id >= _pictures.size()) _pictures.resize(id + 1);
    _pictures[id] = {.Region = RegionOf(entry.Area, packed.Pages[size_t(entry.Page)].Size),
                     .Bounds = entry.Bounds,
                     .Size = entry.Size,
                     .Margins = entry.Margins,
                     .FileIndex = entry.Page};
    if (entry.Name != "ui/plain") continue;
    // One white pixel is enough, and shows the draw list that this picture has only one colour.
    _whiteId = id;
    TextureRegion& white = _pictures[id].Region;
    white.Min = white.Max = (white.Min + white.Max) / 2.0f;
  }
}

const PicturePages::LoadedPicture& PicturePages::Get(Picture picture) {
  const size_t id = picture.Id();
  if (id >= _pictures.size()) _pictures.resize(id + 1);
  LoadedPicture& loaded = _pictures[id];
  if (loaded.FileIndex < 0) {
    LoadUnpacked(picture, loaded);
    return loaded;
  }
  File& file = _files[size_t(loaded.FileIndex)];
  file.LastUsedFrame = _frame;
  if (file.Texture == Texture::None) LoadFile(file);
  loaded.Region.Page = file.Texture;
  return loaded;
}

TextureRegion PicturePages::White() const {
  if (!_whiteId) return {};
  const LoadedPicture& loaded = _pictures[_whiteId];
  return {_files[size_t(loaded.FileIndex)].Texture, {}, loaded.Region.Min, loaded.Region.Max};
}

std::string PicturePages::PathOf(const File& file) const { return engine::PathOf(_set, file.Page.File); }

void PicturePages::Preload(Picture picture) {
  const int fileIndex = picture.Id() < _pictures.size() ? _pictures[picture.Id()].FileIndex : -1;
  if (fileIndex < 0 || !_renderer.HasPixels()) return;
  File& file = _files[size_t(fileIndex)];
  file.LastUsedFrame = _frame;
  if (file.Texture == Texture::None && !file.PendingImage.valid())
    file.PendingImage = LoadAsync(PathOf(file));
}

void PicturePages::LoadFile(File& file) {
  if (!_renderer.HasPixels()) {
    file.Texture = _renderer.CreatePage(file.Page.Size);
    return;
  }
  const auto image = file.PendingImage.valid() ? file.PendingImage.get() : Image::Load(PathOf(file));
  if (!image) ReportFailure("Pictures", "cannot read " + PathOf(file));
  file.Texture = image ? _renderer.CreatePage(*image) : _renderer.CreatePage(file.Page.Size);
}

// Loads a picture that isn't on a packed page: one that was created at runtime, or a grey copy.
void PicturePages::LoadUnpacked(Picture picture, LoadedPicture& loaded) {
  const PictureInfo& info = picture.Info();
  loaded.Size = info.Size;
  loaded.Margins = info.Margins;
  loaded.LastUsedFrame = _frame;
  if (info.RuntimeImage && loaded.Version != info.Version)
    LoadRuntimeImage(picture, loaded);
  else if (info.Original && loaded.Region.Page == Texture::None)
    LoadGreyCopy(picture, loaded);
}

void PicturePages::LoadRuntimeImage(Picture picture, LoadedPicture& loaded) {
  const PictureInfo& info = picture.Info();
  const Image& image = *info.RuntimeImage;
  if (loaded.Region.Page == Texture::None) _runtimePictures.push_back(picture.Id());
  _renderer.Destroy(loaded.Region.Page);
  loaded.Version = info.Version;
  loaded.Bounds = {info.Size * -0.5f, info.Size * 0.5f};
  loaded.Region = {_renderer.CreatePage(image), {0, 0, image.Width, image.Height}, {0, 0}, {1, 1}};
}

void PicturePages::LoadGreyCopy(Picture picture, LoadedPicture& loaded) {
  // `loaded` stays valid during this call: the original has a lower id than its copy, so `_pictures` doesn't
  // grow.
  const LoadedPicture& original = Get(picture.Info().Original);
  Image pixels = _renderer.Read(original.Region.Page, original.Region.Pixels);
  loaded.Bounds = original.Bounds;
  loaded.Region = _greyPages.Add(ToGrey(std::move(pixels)));
}

// Copies at most one page to the graphics card, so that no frame takes too long.
void PicturePages::WarmUp() {
  for (File& file : _files) {
    if (file.Page.IsStandalone || file.Texture != Texture::None) continue;
    if (!file.PendingImage.valid())
      file.PendingImage = LoadAsync(PathOf(file));
    else if (file.PendingImage.wait_for(std::chrono::seconds(0)) == std::future_status::ready)
      return LoadFile(file);
  }
}

bool PicturePages::IsUnused(uint32_t lastUse) const { return _frame - lastUse >= MaxUnusedFrames; }

void PicturePages::EndFrame() {
  ++_frame;
  for (File& file : _files) {
    if (!file.Page.IsStandalone || !IsUnused(file.LastUsedFrame)) continue;
    _renderer.Destroy(std::exchange(file.Texture, Texture::None));
    file.PendingImage = {};
  }
  std::erase_if(_runtimePictures, [this](size_t id) {
    LoadedPicture& loaded = _pictures[id];
    if (!IsUnused(loaded.LastUsedFrame)) return false;
    Unload(loaded);
    return true;
  });
}

// Unloads a picture that was created at runtime.
void PicturePages::Unload(LoadedPicture& loaded) {
  _renderer.Destroy(std::exchange(loaded.Region.Page, Texture::None));
  loaded.Version = 0;
}

void PicturePages::Clear() {
  for (File& file : _files) _renderer.Destroy(std::exchange(file.Texture, Texture::None));
  for (size_t id : std::exchange(_runtimePictures, {})) Unload(_pictures[id]);
  for (LoadedPicture& loaded : _pictures)
    if (loaded.FileIndex < 0) _greyPages.Remove(std::exchange(loaded.Region, {}));
}

int PicturePages::LoadedPageCount() const {
  const auto files =
      std::count_if(_files.begin(), _files.end(), [](auto& f) { return f.Texture != Texture::None; });
  return int(files) + int(_runtimePictures.size());
}

}  // namespace engine
