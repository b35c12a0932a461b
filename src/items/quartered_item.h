// What stones and light boards share: many pieces that are one thing.
#pragma once

#include <array>
#include <vector>

#include "items/sprite_based_item.h"

namespace game {

// It joins the pieces of its kind that it touches. Each is put together from four quarters, so that one edge
// runs around them all.
class QuarteredItem : public SpriteBasedItem {
 public:
  void Describe(engine::Fields& fields) override;
  void OnBoardBuilt() override;
  // Makes one of all that hang together with the piece in this cell and belong to nobody yet. This piece
  // becomes their master. Does nothing when it has a master already.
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

  // Upper left, upper right, lower right, lower left.
  std::vector<engine::Link<engine::Sprite>> Tiles;

 protected:
  // What a quarter shows of the edge.
  enum class Edge { OuterCorner, Level, InnerCorner, Inside, Upright };
  struct QuarterLook {
    size_t Sprite;  // among the resources of its kind
    bool FlipX;
  };
  virtual QuarterLook LookOf(Edge edge, bool right, bool down) const = 0;
  // One of its quarters reaches over the neighbours on that side.
  virtual void MakeRoomForInnerCorner(bool down) {}
  // Its quarters show where its neighbours are.
  virtual void OnLinked() {}

  // The one that keeps count for all of them: itself until it was linked, and where it stands alone.
  template <class T>
  T& Master() {
    if (!_master) _master = *this, _children = {*this};
    return static_cast<T&>(*_master);
  }
  // Of the master: all pieces, itself first.
  std::vector<engine::Ref<QuarteredItem>> _children;

 private:
  bool BelongsTo(const Cell* cell) const;
  void UpdateSprites(const Cell& cell);
  void ShowInnerCorner(const Cell& cell, size_t quarter);

  engine::Ref<QuarteredItem> _master;
  Sorting _sorting;
  std::array<int, 4> _cornerSortingOffsets{};
};

}  // namespace game
