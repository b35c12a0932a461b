#include "engine/draw_list.h"

#include <algorithm>
#include <bit>
#include <limits>

namespace engine {
namespace {

// Depths are rounded to multiples of this, so that small errors don't change the draw order.
constexpr float DepthStep = 1.0f / 4096;

uint64_t OrderKey(uint16_t group, DrawOrder order) {
  return uint64_t{group} << 48 | uint64_t(order.Layer) << 32 | uint32_t(order.Order) + 0x80000000u;
}

uint64_t DepthKey(float depth, size_t number) {
  const float steps = std::clamp(depth / DepthStep, -2e9f, 2e9f);
  return uint64_t(0x80000000u - uint32_t(int32_t(std::lround(steps)))) << 32 | number;
}

// Divides an axis into tiles of 32 pixels, and returns a bit mask of the tiles from one position to another.
uint64_t TilesBetween(float from, float to) {
  constexpr float side = 32;
  const float first = std::floor(from / side), last = std::floor(to / side);
  if (!(last - first < 63)) return ~uint64_t{0};
  return std::rotl(~uint64_t{0} >> (63 - int(last - first)), int(first) & 63);
}

constexpr float Infinite = std::numeric_limits<float>::infinity();

float MaxDistance(std::span<const Vertex> from, std::span<const Vertex> to) {
  if (from.size() != to.size()) return Infinite;
  Vec2 distance{0, 0};
  for (size_t i = 0; i < from.size(); ++i) {
    if (from[i].Color != to[i].Color || from[i].TexCoord != to[i].TexCoord) return Infinite;
    distance = glm::max(distance, glm::abs(from[i].Position - to[i].Position));
  }
  return std::max(distance.x, distance.y);
}

}  // namespace

void DrawList::Clear() {
  _items.clear();
  _keys.clear();
  _vertices.clear();
  _indices.clear();
  _clips.clear();
  _openGroups.assign(1, 0);
  _groupCount = 0;
  _currentClip = 0;
  _callCount = 0;
}

void DrawList::BeginGroup(DrawOrder order) {
  Add(order, Texture::None).Group = ++_groupCount;
  _openGroups.push_back(_groupCount);
}

void DrawList::EndGroup() { _openGroups.pop_back(); }

void DrawList::SetClip(const PixelRect* clip) {
  if (clip && !(_clips.size() && _clips.back() == *clip)) _clips.push_back(*clip);
  _currentClip = clip ? uint16_t(_clips.size()) : 0;
}

DrawList::Item& DrawList::Add(DrawOrder order, Texture page) {
  _keys.push_back({OrderKey(_openGroups.back(), order), DepthKey(order.Depth, _items.size())});
  return _items.emplace_back(
      Item{page, uint32_t(_vertices.size()), 0, uint32_t(_indices.size()), 0, _currentClip, 0});
}

Vertex* DrawList::AddQuads(DrawOrder order, Texture page, int count) {
  Item& item = Add(order, page);
  item.VertexCount = uint32_t(count) * 4;
  _vertices.resize(_vertices.size() + item.VertexCount);
  return &_vertices[item.FirstVertex];
}

void DrawList::AddTriangles(DrawOrder order, Texture page, std::span<const Vertex> vertices,
                            std::span<const uint16_t> indices) {
  if (indices.empty()) return;  // an item without indices would be drawn as quads
  Item& item = Add(order, page);
  item.VertexCount = uint32_t(vertices.size());
  item.IndexCount = uint32_t(indices.size());
  _vertices.insert(_vertices.end(), vertices.begin(), vertices.end());
  _indices.insert(_indices.end(), indices.begin(), indices.end());
}

void DrawList::Sort(PixelSize screen) {
  _screen = screen;
  std::sort(_keys.begin(), _keys.end());
  _callCount = 0;
  MergeGroup(0);
}

void DrawList::Draw(Renderer& renderer) const {
  uint16_t clip = 0;
  for (const DrawCall& call : std::span(_calls).first(_callCount)) {
    if (call.Clip != clip) renderer.SetClip(call.Clip ? &_clips[call.Clip - 1] : nullptr);
    clip = call.Clip;
    if (!call.Indices.empty()) renderer.Draw(call.Page, call.Vertices, call.Indices);
  }
  renderer.SetClip(nullptr);
}

float DrawList::MaxVertexDistance(const DrawList& other) const {
  float distance = _callCount == other._callCount ? 0 : Infinite;
  for (size_t i = 0; i < _callCount && distance < Infinite; ++i) {
    const DrawCall &a = _calls[i], &b = other._calls[i];
    const bool isSameCall = a.Page == b.Page && ClipOf(a) == other.ClipOf(b) && a.Indices == b.Indices;
    distance = isSameCall ? std::max(distance, MaxDistance(a.Vertices, b.Vertices)) : Infinite;
  }
  return distance;
}

// Adds the items of a group to draw calls, from back to front. A nested group is drawn at the place of the
// item that stands for it.
void DrawList::MergeGroup(uint16_t group) {
  for (const Key& key : std::ranges::equal_range(_keys, group, {}, &Key::Group)) {
    const Item& item = _items[key.ItemIndex()];
    if (item.Group)
      MergeGroup(item.Group);
    else
      AddToCall(item);
  }
}

bool DrawList::Tiles::Overlaps(const Coverage& coverage) const {
  for (uint64_t rows = coverage.Rows; rows; rows &= rows - 1)
    if (Rows[size_t(std::countr_zero(rows))] & coverage.Columns) return true;
  return false;
}

void DrawList::Tiles::Add(const Coverage& coverage) {
  for (uint64_t rows = coverage.Rows; rows; rows &= rows - 1)
    Rows[size_t(std::countr_zero(rows))] |= coverage.Columns;
}

DrawList::Coverage DrawList::CoverageOf(std::span<const Vertex> vertices) {
  Rect area{vertices[0].Position, vertices[0].Position};
  for (const Vertex& vertex : vertices)
    area = {glm::min(area.Min, vertex.Position), glm::max(area.Max, vertex.Position)};
  return {area, TilesBetween(area.Min.x, area.Max.x), TilesBetween(area.Min.y, area.Max.y)};
}

// Whether the item is an upright rectangle in one opaque colour that fills the whole screen.
bool DrawList::FillsScreen(const Item& item, const Rect& area) const {
  if (item.VertexCount != 4 || item.IndexCount || item.Clip || area.Min.x > 0 || area.Min.y > 0 ||
      area.Max.x < float(_screen.Width) || area.Max.y < float(_screen.Height))
    return false;
  const auto corners = std::span(_vertices).subspan(item.FirstVertex, 4);
  return std::ranges::all_of(corners, [&](const Vertex& corner) {
    const Vec2 position = corner.Position;
    return corner.Color.A == 255 && corner.TexCoord == corners[0].TexCoord &&
           (position.x == area.Min.x || position.x == area.Max.x) &&
           (position.y == area.Min.y || position.y == area.Max.y);
  });
}

// Returns an existing draw call that the item can join, or null. The call must have the same page and clip
// rectangle, and no later call may overlap the item. Prefers early calls, because items that cover this one
// can only join the same call or a later one.
DrawList::DrawCall* DrawList::FindCall(const Item& item, const Coverage& coverage) {
  const auto overlaps = [&area = coverage.Area](const Rect& other) {
    return area.Min.x < other.Max.x && area.Min.y < other.Max.y && other.Min.x < area.Max.x &&
           other.Min.y < area.Max.y;
  };
  DrawCall* earliest = nullptr;
  for (size_t i = _callCount; i-- > 0;) {
    DrawCall& call = _calls[i];
    const bool fits = call.Page == item.Page && call.Clip == item.Clip;
    if (fits) earliest = &call;
    // The tiles are a quick test. The exact one is only needed if the item can't join this call anyway.
    if (!call.Covered.Overlaps(coverage)) continue;
    if (fits || std::ranges::any_of(call.Areas, overlaps)) break;
  }
  return earliest;
}

// Adds an empty draw call for items like this one. Reuses the memory of a call from an earlier frame.
DrawList::DrawCall& DrawList::AddCall(const Item& item) {
  if (_callCount == _calls.size()) _calls.emplace_back();
  DrawCall& call = _calls[_callCount++];
  call.Page = item.Page;
  call.Clip = item.Clip;
  call.Covered = {};
  call.Areas.clear();
  call.Vertices.clear();
  call.Indices.clear();
  return call;
}

void DrawList::AddToCall(const Item& item) {
  const auto vertices = std::span(_vertices).subspan(item.FirstVertex, item.VertexCount);
  if (vertices.empty()) return;
  const Coverage coverage = CoverageOf(vertices);
  if (FillsScreen(item, coverage.Area)) _callCount = 0;  // hides everything that was added before
  DrawCall* found = FindCall(item, coverage);
  DrawCall& call = found ? *found : AddCall(item);
  call.Covered.Add(coverage);
  call.Areas.push_back(coverage.Area);
  const int base = int(call.Vertices.size());
  call.Vertices.insert(call.Vertices.end(), vertices.begin(), vertices.end());
  for (uint32_t i = 0; i < item.IndexCount; ++i) call.Indices.push_back(base + _indices[item.FirstIndex + i]);
  if (item.IndexCount) return;
  // Items without indices consist of quads, which are drawn as two triangles each.
  for (int corner = base; corner < int(call.Vertices.size()); corner += 4)
    for (int offset : {0, 1, 2, 0, 2, 3}) call.Indices.push_back(corner + offset);
}

}  // namespace engine
