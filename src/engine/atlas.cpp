#include "engine/atlas.h"

#include <algorithm>

namespace engine {
namespace {
// Gap between two images, in pixels. Without it, texture filtering would mix their edges.
constexpr int Distance = 1;
}  // namespace

bool Atlas::IsEmpty(const Shelf& shelf) const {
  return shelf.Gaps.size() == 1 && shelf.Gaps[0].Width == _pageSize;
}

// Finds a place on the first page with room. Prefers a shelf of about the same height, then an empty shelf,
// then a much taller shelf, which wastes the room above the image.
Atlas::Place Atlas::Find(int width, int height) {
  const auto rank = [&](const Shelf& shelf) {
    const bool tight = shelf.Height <= height + height / 4 + 2;
    return std::pair(IsEmpty(shelf) ? 1 : tight ? 0 : 2, shelf.Height);
  };
  for (Page& page : _pages) {
    const Shelf* best = nullptr;
    for (const Shelf& shelf : page.Shelves) {
      const auto fits = [width](const Gap& gap) { return gap.Width >= width; };
      if (shelf.Height < height || std::ranges::none_of(shelf.Gaps, fits)) continue;
      if (!best || rank(shelf) < rank(*best)) best = &shelf;
    }
    if (best) return {&page, size_t(best - page.Shelves.data())};
  }
  return {};
}

PixelRect Atlas::Take(const Place& place, int width, int height) {
  std::vector<Shelf>& shelves = place.On->Shelves;
  if (IsEmpty(shelves[place.Shelf]) && shelves[place.Shelf].Height > height) {
    Shelf rest = shelves[place.Shelf];
    shelves[place.Shelf].Height = height;
    rest.Top += height, rest.Height -= height;
    shelves.insert(shelves.begin() + std::ptrdiff_t(place.Shelf) + 1, rest);
  }
  Shelf& shelf = shelves[place.Shelf];
  const auto gap = std::ranges::find_if(shelf.Gaps, [width](const Gap& g) { return g.Width >= width; });
  const PixelRect taken{gap->Left, shelf.Top, width, height};
  gap->Left += width, gap->Width -= width;
  if (!gap->Width) shelf.Gaps.erase(gap);
  return taken;
}

bool Atlas::IsFullFor(const Image& image) {
  const int width = image.Width + Distance, height = image.Height + Distance;
  return std::max(width, height) <= _pageSize && !Find(width, height).On;
}

PagePart Atlas::Add(Renderer& renderer, const Image& image) {
  const int width = image.Width + Distance, height = image.Height + Distance;
  if (std::max(width, height) > _pageSize) {
    const Texture own = _pages.emplace_back(renderer.CreatePage(image)).Pixels;
    return {own, {0, 0, image.Width, image.Height}, {0, 0}, {1, 1}};
  }
  Place place = Find(width, height);
  if (!place.On) {
    const Shelf all{0, _pageSize, {{0, _pageSize}}};
    place = {&_pages.emplace_back(renderer.CreatePage(PixelSize{_pageSize, _pageSize}), std::vector{all})};
  }
  const PixelRect taken = Take(place, width, height);
  renderer.Update(place.On->Pixels, taken.X, taken.Y, image);
  const Vec2 corner = Vec2(taken.X, taken.Y), size(image.Width, image.Height);
  return {place.On->Pixels,
          {taken.X, taken.Y, image.Width, image.Height},
          corner / float(_pageSize),
          (corner + size) / float(_pageSize)};
}

void Atlas::Remove(Renderer& renderer, const PagePart& part) {
  const auto page = std::ranges::find(_pages, part.Page, &Page::Pixels);
  if (page == _pages.end()) return;
  if (!page->Shelves.empty()) GiveBack(*page, part.Pixels);
  if (page->Shelves.size() > 1 || (page->Shelves.size() == 1 && !IsEmpty(page->Shelves[0]))) return;
  renderer.Destroy(page->Pixels);
  _pages.erase(page);
}

// Frees a place and merges it with adjacent gaps. Also merges adjacent empty shelves.
void Atlas::GiveBack(Page& page, const PixelRect& pixels) {
  auto shelf = std::ranges::find(page.Shelves, pixels.Y, &Shelf::Top);
  std::vector<Gap>& gaps = shelf->Gaps;
  auto gap = gaps.insert(std::ranges::upper_bound(gaps, pixels.X, {}, &Gap::Left),
                         Gap{pixels.X, pixels.Width + Distance});
  if (gap + 1 != gaps.end() && gap->Left + gap->Width == gap[1].Left) {
    gap->Width += gap[1].Width;
    gap = gaps.erase(gap + 1) - 1;
  }
  if (gap != gaps.begin() && gap[-1].Left + gap[-1].Width == gap->Left) {
    gap[-1].Width += gap->Width;
    gaps.erase(gap);
  }
  if (!IsEmpty(*shelf)) return;
  if (shelf + 1 != page.Shelves.end() && IsEmpty(shelf[1])) {
    shelf->Height += shelf[1].Height;
    shelf = page.Shelves.erase(shelf + 1) - 1;
  }
  if (shelf != page.Shelves.begin() && IsEmpty(shelf[-1])) {
    shelf[-1].Height += shelf->Height;
    page.Shelves.erase(shelf);
  }
}

}  // namespace engine
