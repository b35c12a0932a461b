// Base class of stones and billboards. Adjacent pieces form one large object.
#pragma once

#include <array>
#include <vector>

#include "items/sprite_based_item.h"

namespace game {

// A piece that forms one object with all connected pieces of its type. Each piece is drawn as four quarters
// of its cell, so that a single edge runs around the whole object.
class AutotileItem : public SpriteBasedItem {
 public:
  void Describe(engine::Fields& fields) override;
  void OnBoardBuilt() override;
  // Makes this piece the master of all connected pieces of its type, starting at `cell`. Leaves out pieces
  // that already have a master.
  void LinkNeighbours(Cell& cell);

  int GetScore() const override { return 500; }
  bool CanRaiseScore() const override { return true; }
  bool CanGenerateScoreWithoutExplode() const override { return true; }
  bool CanExplodeDueToExplodeInNeigbour(MatchType sourceType) const override { return true; }
  bool CanFall() const override { return false; }
  bool CanBeTapped() const override { return false; }
  bool CanBeInsideBubble() const override { return false; }
  bool CanShadowDrop() const override { return true; }
  void PlayWrongMove() override {}
  void OnBeforeRemove() override;
  void ChangeSorting(Sorting sorting) override;
  Sorting GetSorting() const override { return _sorting; }

  // Pictures of the cell's four quarters: upper left, upper right, lower right, lower left.
  std::vector<engine::Link<engine::Sprite>> Tiles;

 protected:
  // Part of the object's edge that is visible in one quarter of a cell.
  enum class Edge { OuterCorner, Horizontal, InnerCorner, Inside, Vertical };
  struct QuarterStyle {
    size_t Sprite;  // index in ItemResources::Sprites
    bool FlipX;
  };
  virtual QuarterStyle StyleOf(Edge edge, bool right, bool down) const = 0;
  // Called when a quarter of the piece shows an inner corner, which overlaps the neighbouring cells. `down`:
  // whether it is a lower quarter.
  virtual void MakeRoomForInnerCorner(bool down) {}
  // Called when the piece has been linked to its neighbours and shows the matching pictures.
  virtual void OnLinked() {}

  // Returns the master of the connected pieces, which has the list of all of them. A piece without
  // connections is its own master.
  template <class T>
  T& Master() {
    if (!_master) {
      _master = *this;
      _children = {*this};
    }
    return static_cast<T&>(*_master);
  }
  // All pieces of the object, starting with the master. Filled only in the master.
  std::vector<engine::Ref<AutotileItem>> _children;

 private:
  bool IsConnectedTo(const Cell* cell) const;
  static Edge FindEdge(bool hasSideNeighbour, bool hasVerticalNeighbour, bool hasCornerNeighbour);
  void UpdateSprites(const Cell& cell);
  void ShowInnerCorner(const Cell& cell, size_t quarter);

  engine::Ref<AutotileItem> _master;
  Sorting _sorting;
  std::array<int, 4> _cornerSortingOffsets{};
};

}  // namespace game
