// List of everything that is drawn in one frame.
#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/node.h"
#include "engine/renderer.h"

namespace engine {

// Place in the draw order: by layer, then by order, then by depth (smaller is nearer). If all three are
// equal, items are drawn in the order in which they were added.
struct DrawOrder {
  engine::Layer Layer = engine::Layer::Default;
  int Order = 0;
  float Depth = 0;
};

// Collects triangles and hands them to the renderer from back to front. Triangles with the same texture page
// and clip rectangle share a draw call, unless other triangles lie between them. The memory is reused in the
// next frame.
class DrawList {
 public:
  DrawList() { Clear(); }
  void Clear();

  // Begins a group. Everything added until EndGroup is drawn together, at this position in the draw order,
  // and sorted only within the group. Groups can be nested.
  void BeginGroup(DrawOrder order);
  void EndGroup();

  // Sets the clip rectangle for everything that is added from now on; null for none.
  void SetClip(const PixelRect* clip);

  // Adds `count` quads and returns their vertices, which must be filled in before anything else is added. The
  // four corners of each quad are listed in order around it.
  Vertex* AddQuads(DrawOrder order, Texture page, int count);
  void AddTriangles(DrawOrder order, Texture page, std::span<const Vertex> vertices,
                    std::span<const uint16_t> indices);

  // Sorts the triangles and combines them into draw calls. If an opaque colour fills the whole screen, leaves
  // out everything behind it. Nothing more can be added until the list is cleared.
  void Sort(PixelSize screen);
  // Draws the sorted list, which stays unchanged until it is cleared.
  void Draw(Renderer& renderer) const;
  // Returns the largest distance, in pixels, between a vertex of this list and the same vertex of another
  // sorted list; infinity if the lists differ in anything except vertex positions.
  float MaxVertexDistance(const DrawList& other) const;

 private:
  struct Item {
    Texture Page;
    uint32_t FirstVertex;
    uint32_t VertexCount;
    uint32_t FirstIndex;
    uint32_t IndexCount;  // 0 for quads, which have no indices
    uint16_t Clip;        // number of the clip rectangle, from 1; 0 for none
    uint16_t Group;       // number of the group that this item stands for; 0 for an ordinary item
  };
  struct Key {
    uint64_t Order;          // group (16 bits), layer (16), order (32)
    uint64_t DepthAndIndex;  // depth (32 bits), index of the item (32)
    uint16_t Group() const { return uint16_t(Order >> 48); }
    uint32_t ItemIndex() const { return uint32_t(DepthAndIndex); }
    bool operator<(const Key& other) const {
      return Order != other.Order ? Order < other.Order : DepthAndIndex < other.DepthAndIndex;
    }
  };

  // Area covered by an item: the exact rectangle in pixels, and the columns and rows of tiles that it touches
  // (one bit each).
  struct Coverage {
    Rect Area;
    uint64_t Columns, Rows;
  };
  // A set of covered tiles. The grid has 64 × 64 tiles and repeats on larger screens.
  struct Tiles {
    std::array<uint64_t, 64> Rows{};
    void Add(const Coverage& coverage);
    bool Overlaps(const Coverage& coverage) const;
  };
  struct DrawCall {
    Texture Page;
    uint16_t Clip;
    std::vector<Rect> Areas;  // areas covered by the items of this call
    Tiles Covered;            // tiles that overlap with any of `Areas`
    std::vector<Vertex> Vertices;
    std::vector<int> Indices;
  };

  Item& Add(DrawOrder order, Texture page);
  void MergeGroup(uint16_t group);
  static Coverage CoverageOf(std::span<const Vertex> vertices);
  bool FillsScreen(const Item& item, const Rect& area) const;
  DrawCall* FindCall(const Item& item, const Coverage& coverage);
  DrawCall& AddCall(const Item& item);
  void AddToCall(const Item& item);
  PixelRect ClipOf(const DrawCall& call) const { return call.Clip ? _clips[call.Clip - 1] : PixelRect{}; }

  std::vector<Item> _items;
  std::vector<Key> _keys;
  std::vector<Vertex> _vertices;
  std::vector<uint16_t> _indices;
  std::vector<PixelRect> _clips;
  std::vector<uint16_t> _openGroups;
  uint16_t _groupCount = 0;
  uint16_t _currentClip = 0;
  PixelSize _screen;

  std::vector<DrawCall> _calls;  // the first _callCount belong to this frame
  size_t _callCount = 0;
};

}  // namespace engine
