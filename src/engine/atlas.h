// Pages that fill up bit by bit with small images: letters, and the copies of pictures.
#pragma once

#include <vector>

#include "engine/renderer.h"

namespace engine {

// A piece of a page.
struct PagePart {
  Texture Page = Texture::None;
  PixelRect Pixels;
  Vec2 Min{0, 0}, Max{0, 0};  // its corners on the page, 0 to 1
};

// On screens up to this width, pictures of the half-size set have pixels enough, and letters need less room.
inline bool IsSmallScreen(PixelSize window) { return window.Width <= 720; }

class Atlas {
 public:
  explicit Atlas(int pageSize) : _pageSize(pageSize) {}

  // Copies the image to a free place, on a new page when the last one is full.
  PagePart Add(Renderer& renderer, const Image& image);
  int PageCount() const { return int(_pages.size()); }
  // Forgets everything. Nothing that was given out may be drawn any more.
  void Clear(Renderer& renderer);

 private:
  struct Shelf {
    int Top, Height, Filled;
  };
  Shelf* FindShelf(int width, int height);

  int _pageSize;
  std::vector<Texture> _pages;
  Texture _open = Texture::None;  // the page that is being filled
  std::vector<Shelf> _shelves;    // of that page
};

}  // namespace engine
