// Everything that one camera draws in one frame, sorted once.
#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/node.h"
#include "engine/renderer.h"

namespace engine {

// Where something lies from back to front: by layer, then by order, then by depth (smaller is nearer).
// What is equal in all three lies in the order in which it was added.
struct DrawPlace {
  engine::Layer Layer = engine::Layer::Default;
  int Order = 0;
  float Depth = 0;
};

// Collects triangles and hands them to the renderer from back to front. What lies on one page goes in one
// call when nothing of another page lies between. Keeps its memory from frame to frame.
class DrawList {
 public:
  DrawList() { Clear(); }
  void Clear();

  // What is added until EndGroup lies together in that one place, and is sorted within. Groups can be nested.
  void BeginGroup(DrawPlace place);
  void EndGroup();

  // What is added from now on is drawn inside that rectangle only; null ends it.
  void SetClip(const PixelRect* clip);

  // Room for that many quads, to be filled in at once: the corners of each go around it.
  Vertex* AddQuads(DrawPlace place, Texture page, int count);
  void AddTriangles(DrawPlace place, Texture page, std::span<const Vertex> vertices,
                    std::span<const uint16_t> indices);

  // Sorts everything, which ends the adding.
  void Sort();
  // Draws what was sorted. The list stays as it is until it is cleared.
  void Draw(Renderer& renderer) const;
  // How far anything lies from where it does in another sorted list, in pixels; endless when they differ in
  // anything else.
  float DistanceTo(const DrawList& other) const;

 private:
  struct Item {
    Texture Page;
    uint32_t FirstVertex;
    uint32_t VertexCount;
    uint32_t FirstIndex;
    uint32_t IndexCount;  // 0: quads
    uint16_t Clip;        // 0: none
    uint16_t Group;       // the group that this item stands for; 0: it is drawn itself
  };
  struct Key {
    uint64_t Place;  // group, layer, order
    uint64_t Rest;   // depth, number of the item
    bool operator<(const Key& other) const {
      return Place != other.Place ? Place < other.Place : Rest < other.Rest;
    }
  };

  // What an item covers, in pixels; and roughly, in columns and rows of tiles, a bit each.
  struct Place {
    Rect Area;
    uint64_t Columns, Rows;
  };
  // The screen in 64 × 64 tiles, laid again and again when it is larger.
  struct Tiles {
    std::array<uint64_t, 64> Rows{};
    void Add(const Place& place);
    bool Meet(const Place& place) const;
  };
  struct Call {
    Texture Page;
    uint16_t Clip;
    std::vector<Rect> Areas;  // that its items cover
    Tiles Covered;            // by these
    std::vector<Vertex> Vertices;
    std::vector<int> Indices;
  };

  Item& Add(DrawPlace place, Texture page);
  void PutTogether(uint16_t group);
  Call& FindCall(const Item& item, const Place& place);
  void Append(const Item& item);
  PixelRect ClipOf(const Call& call) const { return call.Clip ? _clips[call.Clip - 1] : PixelRect{}; }

  std::vector<Item> _items;
  std::vector<Key> _keys;
  std::vector<Vertex> _vertices;
  std::vector<uint16_t> _indices;
  std::vector<PixelRect> _clips;
  std::vector<uint16_t> _openGroups;
  uint16_t _groupCount = 0;
  uint16_t _clip = 0;

  std::vector<Call> _calls;  // the first ones belong to this frame
  size_t _callCount = 0;
};

}  // namespace engine
