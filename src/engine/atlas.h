// Pages that small images share: letters, and the copies of pictures.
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

  // Whether the image would need a new page only because the others are full.
  bool IsFullFor(const Image& image);
  // Copies the image to a free place, on a new page when there is none.
  PagePart Add(Renderer& renderer, const Image& image);
  // Its place is free for others: it may not be drawn any more. A page without images goes.
  void Remove(Renderer& renderer, const PagePart& part);
  int PageCount() const { return int(_pages.size()); }

 private:
  struct Gap {
    int Left, Width;
  };
  // Images stand side by side on shelves, which reach from one side of the page to the other. What is free of
  // a page is a shelf, too: lower ones are cut off from it.
  struct Shelf {
    int Top, Height;
    std::vector<Gap> Gaps;  // from left to right
  };
  struct Page {
    Texture Pixels;
    std::vector<Shelf> Shelves;  // from top to bottom; none for an image that is too big to share
  };
  struct Place {
    Page* On = nullptr;
    size_t Shelf = 0;
  };

  bool IsEmpty(const Shelf& shelf) const;
  Place Find(int width, int height);
  PixelRect Take(const Place& place, int width, int height);
  void GiveBack(Page& page, const PixelRect& pixels);

  int _pageSize;
  std::vector<Page> _pages;
};

}  // namespace engine
