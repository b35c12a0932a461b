#include "engine/draw_list.h"

namespace engine {
namespace {

// Depths nearer to each other than this count as equal: they come out of many multiplications.
constexpr float DepthStep = 1.0f / 4096;

uint64_t PlaceKey(uint16_t group, DrawPlace place) {
  return uint64_t{group} << 48 | uint64_t(place.Layer) << 32 | uint32_t(place.Order) + 0x80000000u;
}

uint64_t RestKey(float depth, size_t number) {
  const float steps = std::clamp(depth / DepthStep, -2e9f, 2e9f);
  return uint64_t(0x80000000u - uint32_t(int32_t(std::lround(steps)))) << 32 | number;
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
  _clip = 0;
}

void DrawList::BeginGroup(DrawPlace place) {
  Add(place, Texture::None).Group = ++_groupCount;
  _openGroups.push_back(_groupCount);
}

void DrawList::EndGroup() { _openGroups.pop_back(); }

void DrawList::SetClip(const PixelRect* clip) {
  if (clip && !(_clips.size() && _clips.back() == *clip)) _clips.push_back(*clip);
  _clip = clip ? uint16_t(_clips.size()) : 0;
}

DrawList::Item& DrawList::Add(DrawPlace place, Texture page) {
  _keys.push_back({PlaceKey(_openGroups.back(), place), RestKey(place.Depth, _items.size())});
  return _items.emplace_back(
      Item{page, uint32_t(_vertices.size()), 0, uint32_t(_indices.size()), 0, _clip, 0});
}

Vertex* DrawList::AddQuads(DrawPlace place, Texture page, int count) {
  Item& item = Add(place, page);
  item.VertexCount = uint32_t(count) * 4;
  _vertices.resize(_vertices.size() + item.VertexCount);
  return &_vertices[item.FirstVertex];
}

void DrawList::AddTriangles(DrawPlace place, Texture page, std::span<const Vertex> vertices,
                            std::span<const uint16_t> indices) {
  Item& item = Add(place, page);
  item.VertexCount = uint32_t(vertices.size());
  item.IndexCount = uint32_t(indices.size());
  _vertices.insert(_vertices.end(), vertices.begin(), vertices.end());
  _indices.insert(_indices.end(), indices.begin(), indices.end());
}

void DrawList::Draw(Renderer& renderer) {
  std::sort(_keys.begin(), _keys.end());
  DrawGroup(0, renderer);
  Flush(renderer);
  renderer.SetClip(nullptr);
  _callClip = 0;
}

void DrawList::DrawGroup(uint16_t group, Renderer& renderer) {
  auto key = std::lower_bound(_keys.begin(), _keys.end(), Key{uint64_t{group} << 48, 0});
  for (; key != _keys.end() && key->Place >> 48 == group; ++key) {
    const Item& item = _items[uint32_t(key->Rest)];
    if (item.Group) {
      DrawGroup(item.Group, renderer);
      continue;
    }
    if (item.Page != _callPage || item.Clip != _callClip) Flush(renderer);
    if (item.Clip != _callClip) renderer.SetClip(item.Clip ? &_clips[item.Clip - 1] : nullptr);
    _callPage = item.Page;
    _callClip = item.Clip;
    Append(item);
  }
}

void DrawList::Append(const Item& item) {
  const int base = int(_callVertices.size());
  const auto first = _vertices.begin() + item.FirstVertex;
  _callVertices.insert(_callVertices.end(), first, first + item.VertexCount);
  if (item.IndexCount) {
    for (uint32_t i = 0; i < item.IndexCount; ++i)
      _callIndices.push_back(base + _indices[item.FirstIndex + i]);
    return;
  }
  for (int corner = base; corner < int(_callVertices.size()); corner += 4)
    for (int offset : {0, 1, 2, 0, 2, 3}) _callIndices.push_back(corner + offset);
}

void DrawList::Flush(Renderer& renderer) {
  if (!_callIndices.empty()) renderer.Draw(_callPage, _callVertices, _callIndices);
  _callVertices.clear();
  _callIndices.clear();
}

}  // namespace engine
