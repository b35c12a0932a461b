// Loads pictures into textures when they are drawn, and unloads large ones that are no longer used.
#pragma once

#include <future>
#include <vector>

#include "engine/atlas.h"
#include "engine/picture.h"

namespace engine {

class PicturePages {
 public:
  // Uses half-size pictures on small screens, where they look smoother and load faster.
  explicit PicturePages(Renderer& renderer);

  // Large pictures that other threads are loading, indexed by path. The loading starts before the renderer
  // exists.
  using PreloadedImages = std::map<std::string, std::future<std::optional<Image>>>;
  static PreloadedImages StartPreload(const std::vector<std::string>& names, PixelSize window);
  void AddPreloaded(PreloadedImages preloaded);

  struct LoadedPicture {
    TextureRegion Region;  // place on the page
    Rect Bounds;           // of the part on the page, relative to the picture's centre, in world units
    Vec2 Size;             // of the whole picture, in world units
    engine::Margins Margins;
    int FileIndex = -1;  // index of its packed page; −1 for none
    // For pictures created at runtime: their version on the graphics card, and the frame in which they were
    // last drawn.
    uint32_t Version = 0, LastUsedFrame = 0;
  };
  // Returns the place of a picture on its texture page. Loads the page if necessary. The reference is valid
  // until the next call.
  const LoadedPicture& Get(Picture picture);
  // Returns the place of a white pixel on a texture page. Shapes without a picture use it, so that they can
  // share draw calls with pictures. Until that page has been loaded, the returned `Page` is None.
  TextureRegion White() const;
  // Loads a large picture in advance, on another thread. The picture is unloaded again if it isn't drawn
  // within a few seconds.
  void Preload(Picture picture);
  // Loads all pages that several pictures share, before they are needed. Called once per frame: other threads
  // read the files, and each call copies at most one page to the graphics card.
  void WarmUp();
  // Unloads large pictures and those created at runtime if they haven't been drawn for a few seconds. Called
  // between frames.
  void EndFrame();
  // Unloads everything. Pictures are loaded again when they are drawn.
  void Clear();
  int LoadedPageCount() const;

 private:
  struct File {
    PackedPages::Page Page;
    engine::Texture Texture = engine::Texture::None;  // None until the file has been loaded
    uint32_t LastUsedFrame = 0;
    std::future<std::optional<Image>> PendingImage{};  // the image, while another thread reads it
  };
  std::string PathOf(const File& file) const;
  void LoadFile(File& file);
  void LoadUnpacked(Picture picture, LoadedPicture& loaded);
  void LoadRuntimeImage(Picture picture, LoadedPicture& loaded);
  void LoadGreyCopy(Picture picture, LoadedPicture& loaded);
  void Unload(LoadedPicture& loaded);
  bool IsUnused(uint32_t lastUse) const;

  Renderer& _renderer;
  std::string _set;
  std::vector<File> _files;
  std::vector<LoadedPicture> _pictures;  // indexed by Picture::Id
  size_t _whiteId = 0;
  std::vector<size_t> _runtimePictures;  // ids of pictures that have a page of their own
  Atlas _greyPages;                      // pages of grey copies
  uint32_t _frame = 1;
};

}  // namespace engine
