// Texture pages for small images, such as glyphs and grey copies of pictures. Many images share a page.
#pragma once

#include <vector>

#include "engine/renderer.h"

namespace engine {

// A rectangular part of a texture page.
struct TextureRegion {
  Texture Page = Texture::None;
  PixelRect Pixels;
  Vec2 Min{0, 0}, Max{0, 0};  // corners as texture coordinates, 0 to 1
};

// Whether half-size pictures and smaller texture pages are enough for this window.
inline bool IsSmallScreen(PixelSize window) { return window.Width <= 720; }

class Atlas {
 public:
  Atlas(Renderer& renderer, int pageSize) : _renderer(renderer), _pageSize(pageSize) {}

  // Whether all pages are too full for the image. False for images that are larger than a page.
  bool IsFullFor(const Image& image);
  // Copies the image to a free space, on a new page if necessary.
  TextureRegion Add(const Image& image);
  // Frees the space of an image, which must not be drawn any more. Removes the page if it is empty.
  void Remove(const TextureRegion& part);
  int PageCount() const { return int(_pages.size()); }

 private:
  struct Gap {
    int Left, Width;
  };
  // A row of images, as wide as the page. The first image in it determines its height.
  struct Shelf {
    int Top, Height;
    std::vector<Gap> Gaps;  // from left to right
  };
  struct Page {
    engine::Texture Texture;
    std::vector<Shelf> Shelves;  // from top to bottom; none if the page holds a single, oversized image
  };
  struct Slot {
    Page* OwnerPage = nullptr;  // null if no page has room
    size_t ShelfIndex = 0;
  };

  bool IsEmpty(const Shelf& shelf) const;
  Slot FindSlot(int width, int height);
  PixelRect Allocate(const Slot& slot, int width, int height);
  void Release(Page& page, const PixelRect& pixels);
  static void MergeGaps(std::vector<Gap>& gaps);
  void MergeEmptyShelves(std::vector<Shelf>& shelves) const;

  Renderer& _renderer;
  int _pageSize;
  std::vector<Page> _pages;
};

}  // namespace engine
