#include "engine/atlas.h"

#include <algorithm>
#include <cassert>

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
  enum Preference { SimilarHeight, Empty, MuchTaller };
  const int maxSimilarHeight = height + height / 4 + 2;
  const auto rank = [&](const Shelf& shelf) {
    if (IsEmpty(shelf)) return std::pair(Empty, shelf.Height);
    return std::pair(shelf.Height <= maxSimilarHeight ? SimilarHeight : MuchTaller, shelf.Height);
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

// Takes space from the shelf that FindSlot has found for an image of this size. If the shelf is empty, its
// height is adapted to the image, and the rest becomes another empty shelf.
PixelRect Atlas::Allocate(const Slot& slot, int width, int height) {
  std::vector<Shelf>& shelves = slot.OwnerPage->Shelves;
  if (IsEmpty(shelves[slot.ShelfIndex]) && shelves[slot.ShelfIndex].Height > height) {
    Shelf rest = shelves[slot.ShelfIndex];
    rest.Top += height;
    rest.Height -= height;
    shelves[slot.ShelfIndex].Height = height;
    shelves.insert(shelves.begin() + std::ptrdiff_t(slot.ShelfIndex) + 1, rest);
  }
  Shelf& shelf = shelves[slot.ShelfIndex];
  const auto gap = std::ranges::find_if(shelf.Gaps, [width](const Gap& g) { return g.Width >= width; });
  assert(gap != shelf.Gaps.end());
  const PixelRect allocated{gap->Left, shelf.Top, width, height};
  gap->Left += width;
  gap->Width -= width;
  if (gap->Width == 0) shelf.Gaps.erase(gap);
  return allocated;
}

bool Atlas::IsFullFor(const Image& image) {
  const int width = image.Width + Padding, height = image.Height + Padding;
  return std::max(width, height) <= _pageSize && !FindSlot(width, height).OwnerPage;
}

TextureRegion Atlas::Add(const Image& image) {
  const int width = image.Width + Padding, height = image.Height + Padding;
  if (std::max(width, height) > _pageSize) {
    const Texture ownPage = _pages.emplace_back(_renderer.CreatePage(image)).Texture;
    return {.Page = ownPage, .Pixels = {0, 0, image.Width, image.Height}, .Min = {0, 0}, .Max = {1, 1}};
  }
  Slot slot = FindSlot(width, height);
  if (!slot.OwnerPage) {
    const Shelf wholePage{.Top = 0, .Height = _pageSize, .Gaps = {{.Left = 0, .Width = _pageSize}}};
    const Texture texture = _renderer.CreatePage(PixelSize{_pageSize, _pageSize});
    slot.OwnerPage = &_pages.emplace_back(texture, std::vector{wholePage});
  }
  const PixelRect allocated = Allocate(slot, width, height);
  _renderer.Update(slot.OwnerPage->Texture, allocated.X, allocated.Y, image);
  const Vec2 corner = Vec2(allocated.X, allocated.Y), size(image.Width, image.Height);
  return {.Page = slot.OwnerPage->Texture,
          .Pixels = {allocated.X, allocated.Y, image.Width, image.Height},
          .Min = corner / float(_pageSize),
          .Max = (corner + size) / float(_pageSize)};
}

void Atlas::Remove(const TextureRegion& part) {
  const auto page = std::ranges::find(_pages, part.Page, &Page::Texture);
  if (page == _pages.end()) return;
  const bool isOversized = page->Shelves.empty();  // then the image is the only one on its page
  if (!isOversized) Release(*page, part.Pixels);
  const auto isEmpty = [this](const Shelf& shelf) { return IsEmpty(shelf); };
  if (!std::ranges::all_of(page->Shelves, isEmpty)) return;
  _renderer.Destroy(page->Texture);
  _pages.erase(page);
}

void Atlas::Release(Page& page, const PixelRect& pixels) {
  const auto shelf = std::ranges::find(page.Shelves, pixels.Y, &Shelf::Top);
  const auto nextGap = std::ranges::upper_bound(shelf->Gaps, pixels.X, {}, &Gap::Left);
  shelf->Gaps.insert(nextGap, Gap{.Left = pixels.X, .Width = pixels.Width + Padding});
  MergeGaps(shelf->Gaps);
  if (IsEmpty(*shelf)) MergeEmptyShelves(page.Shelves);
}

// Merges gaps that touch each other. `gaps`: at least one, sorted from left to right.
void Atlas::MergeGaps(std::vector<Gap>& gaps) {
  for (size_t i = gaps.size() - 1; i > 0; --i) {
    Gap& left = gaps[i - 1];
    if (left.Left + left.Width != gaps[i].Left) continue;
    left.Width += gaps[i].Width;
    gaps.erase(gaps.begin() + std::ptrdiff_t(i));
  }
}

void Atlas::MergeEmptyShelves(std::vector<Shelf>& shelves) const {
  for (size_t i = shelves.size() - 1; i > 0; --i) {
    if (!IsEmpty(shelves[i - 1]) || !IsEmpty(shelves[i])) continue;
    shelves[i - 1].Height += shelves[i].Height;
    shelves.erase(shelves.begin() + std::ptrdiff_t(i));
  }
}

}  // namespace engine
