// One position of the board.
#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "engine/component.h"
#include "engine/fixed_list.h"
#include "engine/hold.h"
#include "engine/math.h"
#include "engine/tween.h"
#include "levels/direction.h"

namespace engine {
class Box;
class Sprite;
}  // namespace engine

namespace game {

enum class GroupId;
enum class ItemType;
enum class TiledEditorId;
class BubbleAnimation;
class Item;
class Level;
class TessaryGrid;

// Holds at most one piece, one item that lies over it, and a bubble. Columns count from the left, rows from
// the bottom. A cell that doesn't exist is a hole in the board: nothing stands in it or falls into it.
//
// All cells of a board live and end together with their grid and level, so these keep each other by plain
// pointers.
class Cell : public engine::Component {
 public:
  Cell();
  ~Cell() override;
  void Describe(engine::Fields& fields) override;

  int X = 0, Y = 0;
  bool Exists = false;
  TessaryGrid* CurrentGrid = nullptr;

  // Column neighbours, set once the board is built; none where there is no existing cell.
  Cell* FirstExistingBottomCell = nullptr;  // the next one below, holes skipped: where its piece falls to
  Cell* JustAboveCell = nullptr;
  Cell* JustBelowCell = nullptr;
  bool IsFloor = false;    // nothing lies below it
  bool IsFilling = false;  // new pieces come in through it

  // The existing cells around it: clockwise from the left, or left, up, right, down without the corners.
  // Found at the first request and kept, so all cells must know by then whether they exist.
  std::span<Cell* const> GetCachedNeigbours(bool includeCorners);
  // The side on which this cell lies, seen from the other one; None for itself or for none.
  Direction GetDirectionTo(const Cell* cell) const;

  // Its place, kept since the board was built or the window changed its shape. Everything that flies to a
  // cell aims at it.
  void FreezePosition();
  engine::Vec3 GetFrozenPosition() const { return _frozenPosition; }
  engine::Vec3 GetFrozenLocalPosition() const { return _frozenLocalPosition; }

  // --- The piece ---

  Item* CurrentItem() const;
  // Puts a piece into the cell, or empties it (none). Cell and piece always name each other.
  void SetCurrentItem(Item* item);
  // A piece stands here that was not removed.
  bool HasItem() const;
  // True also for an empty cell.
  bool CanItemFallFromThisCell() const;
  // The piece sets off from here into that cell: what lies over this one hears of it, and what lies over the
  // other one if the piece will rest there.
  void UpdateFall(Cell& target);

  // Nothing falls or is filled into the cell while a hold is kept.
  [[nodiscard]] engine::Hold RejectsFallInside() { return FallRefusals.Take(); }
  bool CanItemsFallInside() const { return FallRefusals.Free(); }
  engine::HoldCounter FallRefusals{"cell closed to falls"};

  // A generator throws a piece at the cell: it stays closed to falls until the piece is applied. A second
  // reservation changes nothing.
  void ReserveForItem(ItemType itemType);
  bool ReservedForGeneratorItem() const { return bool(_reservation); }
  // The piece lands and takes the place of the one in the cell.
  void ApplyReservedItem();
  // The piece goes elsewhere.
  void ForgetReservation();

  // --- What lies over the piece ---

  Item* CellItem() const;
  // What takes a hit on the cell: what lies over it, else the piece in it; or none.
  Item* StruckItem() const;
  bool HasCellItem() const { return CellItem() != nullptr; }
  // Once for each cell.
  void AddCellItem(TiledEditorId id, Level& level);
  // Hits it, and tells whether it gave way.
  bool ExplodeCellItem();
  // Hits it and forgets it, whatever it answers.
  void ExplodeCellItemWithBlaster();
  void OnCellGridChange(TessaryGrid& grid);

  // --- Bubble ---

  bool HasBubble = false;
  // A bubble is on its way here.
  bool ReservedForBubble = false;
  // Adds one at once, or reserves the cell for one that flies.
  void AddBubble(bool isReserved);
  void ApplyReservedBubble(BubbleAnimation* animation);
  // Shows and hides its picture; the bubble stays.
  void ShowBubble(BubbleAnimation* animation = nullptr);
  void HideBubble();
  // It pops: counts for the goal, and earns points in this frame.
  void RemoveBubble();
  // Something was hit here, but the bubble stays.
  void ShakeBubble();
  // The frame in which the bubble popped; 0 until then.
  uint64_t LastBubbleRemoved = 0;
  // 500 in that frame, else 0.
  int GetBubbleScoreIfPossible() const;

  // --- Touch ---

  // The finger rests on the cell: the pieces of its group show it.
  void ShowHighlight();

  // --- Refill: sources of new pieces, set once the board is built ---

  void AddFillGroupId(GroupId id, int ratio);
  void AddIntervalGroupId(GroupId id);
  // The next piece for this filling cell, or none for now. It stands in no cell yet.
  Item* CreateRefillItem();

  // "[Cell: X=1, Y=2]"
  std::string ToString() const;

  // Parts of the template.
  engine::Link<engine::Box> Collider;
  engine::Link<engine::Sprite> BubbleSpriteRenderer;
  // The frame's pictures by their places on a keypad: 1 lower left corner, 5 the cell, 9 upper right corner.
  // The first entry stands for 1.
  std::vector<engine::Link<engine::Sprite>> Borders;

 private:
  using Neighbours = engine::FixedList<Cell*, 8>;
  Neighbours CalculateNeigbours(bool includeCorners) const;
  void PlaceReservedItem(ItemType itemType);
  void PopItem();

  engine::Ref<Item> _currentItem;
  engine::Ref<Item> _cellItem;
  std::optional<Neighbours> _cachedNeighbours[2];  // without and with corners
  engine::Vec3 _frozenPosition{0, 0, 0}, _frozenLocalPosition{0, 0, 0};
  engine::Tween _pieceAnimation, _bubbleAnimation;
  ItemType _reservedItemType{};
  engine::Hold _reservation;
  std::vector<GroupId> _intervalRefillGroupIds, _refillGroupIds;
  std::vector<int> _refillGroupWeights;  // running sums
};

}  // namespace game
