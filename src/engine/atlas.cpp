#include "engine/atlas.h"

#include <algorithm>

namespace engine {
namespace {
// Gap between two images, in pixels. Without it, texture filtering would mix their edges.
constexpr int Padding = 1;
}  // namespace

bool Atlas::IsEmpty(const Shelf& shelf) const {
  return shelf.Gaps.size() == 1 && shelf.Gaps[0].Width == _pageSize;
}

// Finds a place on the first page with room. Prefers a shelf of about the same height, then an empty shelf,
// then a much taller shelf, which wastes the room below the image.
Atlas::Slot Atlas::FindSlot(int width, int height) {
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

PixelRect Atlas::Allocate(const Slot& slot, int width, int height) {
  std::vector<Shelf>& shelves = slot.OwnerPage->Shelves;
  if (IsEmpty(shelves[slot.Shelf]) && shelves[slot.Shelf].Height > height) {
    Shelf rest = shelves[slot.Shelf];
    shelves[slot.Shelf].Height = height;
    rest.Top += height, rest.Height -= height;
    shelves.insert(shelves.begin() + std::ptrdiff_t(slot.Shelf) + 1, rest);
  }
  Shelf& shelf = shelves[slot.Shelf];
  const auto gap = std::ranges::find_if(shelf.Gaps, [width](const Gap& g) { return g.Width >= width; });
  const PixelRect allocated{gap->Left, shelf.Top, width, height};
  gap->Left += width, gap->Width -= width;
  if (!gap->Width) shelf.Gaps.erase(gap);
  return allocated;
}

bool Atlas::IsFullFor(const Image& image) {
  const int width = image.Width + Padding, height = image.Height + Padding;
  return std::max(width, height) <= _pageSize && !FindSlot(width, height).OwnerPage;
}

TextureRegion Atlas::Add(Renderer& renderer, const Image& image) {
  const int width = image.Width + Padding, height = image.Height + Padding;
  if (std::max(width, height) > _pageSize) {
    const Texture own = _pages.emplace_back(renderer.CreatePage(image)).Pixels;
    return {own, {0, 0, image.Width, image.Height}, {0, 0}, {1, 1}};
  }
  Slot slot = FindSlot(width, height);
  if (!slot.OwnerPage) {
    const Shelf all{0, _pageSize, {{0, _pageSize}}};
    slot = {&_pages.emplace_back(renderer.CreatePage(PixelSize{_pageSize, _pageSize}), std::vector{all})};
  }
  const PixelRect allocated = Allocate(slot, width, height);
  renderer.Update(slot.OwnerPage->Pixels, allocated.X, allocated.Y, image);
  const Vec2 corner = Vec2(allocated.X, allocated.Y), size(image.Width, image.Height);
  return {slot.OwnerPage->Pixels,
          {allocated.X, allocated.Y, image.Width, image.Height},
          corner / float(_pageSize),
          (corner + size) / float(_pageSize)};
}

void Atlas::Remove(Renderer& renderer, const TextureRegion& part) {
  const auto page = std::ranges::find(_pages, part.Page, &Page::Pixels);
  if (page == _pages.end()) return;
  if (!page->Shelves.empty()) Release(*page, part.Pixels);
  if (page->Shelves.size() > 1 || (page->Shelves.size() == 1 && !IsEmpty(page->Shelves[0]))) return;
  renderer.Destroy(page->Pixels);
  _pages.erase(page);
}

// Frees the space of an image and merges it with adjacent gaps. Also merges adjacent empty shelves.
void Atlas::Release(Page& page, const PixelRect& pixels) {
  auto shelf = std::ranges::find(page.Shelves, pixels.Y, &Shelf::Top);
  std::vector<Gap>& gaps = shelf->Gaps;
  auto gap = gaps.insert(std::ranges::upper_bound(gaps, pixels.X, {}, &Gap::Left),
                         Gap{pixels.X, pixels.Width + Padding});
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
