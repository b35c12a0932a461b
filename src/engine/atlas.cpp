#include "engine/atlas.h"

namespace engine {
namespace {
// Neighbours stay apart, so that smoothing takes nothing from them.
constexpr int Gap = 1;
}  // namespace

// The lowest shelf that is high enough, unless it wastes much and there is room for a new one.
Atlas::Shelf* Atlas::FindShelf(int width, int height) {
  Shelf* best = nullptr;
  for (Shelf& shelf : _shelves)
    if (shelf.Height >= height && shelf.Filled + width <= _pageSize && (!best || shelf.Height < best->Height))
      best = &shelf;
  const int top = _shelves.empty() ? 0 : _shelves.back().Top + _shelves.back().Height;
  if (top + height > _pageSize || (best && best->Height <= height + height / 4 + 2)) return best;
  return &_shelves.emplace_back(Shelf{top, height, 0});
}

PagePart Atlas::Add(Renderer& renderer, const Image& image) {
  const int width = image.Width + Gap, height = image.Height + Gap;
  if (width > _pageSize || height > _pageSize) {  // too big to share a page
    const Texture own = _pages.emplace_back(renderer.CreatePage(image));
    return {own, {0, 0, image.Width, image.Height}, {0, 0}, {1, 1}};
  }
  Shelf* shelf = _open == Texture::None ? nullptr : FindShelf(width, height);
  if (!shelf) {
    _open = _pages.emplace_back(renderer.CreatePage(PixelSize{_pageSize, _pageSize}));
    _shelves.clear();
    shelf = FindShelf(width, height);
  }
  const PixelRect place{shelf->Filled, shelf->Top, image.Width, image.Height};
  renderer.Update(_open, place.X, place.Y, image);
  shelf->Filled += width;
  const Vec2 corner = Vec2(place.X, place.Y), size(place.Width, place.Height);
  return {_open, place, corner / float(_pageSize), (corner + size) / float(_pageSize)};
}

void Atlas::Clear(Renderer& renderer) {
  for (Texture page : _pages) renderer.Destroy(page);
  _pages.clear();
  _open = Texture::None;
  _shelves.clear();
}

}  // namespace engine
