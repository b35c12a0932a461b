// A cell of the board, with its piece, cover and bubble.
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
class BoxCollider;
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

// Contains at most one piece, one item that covers the piece, and a bubble. Columns count from the left, rows
// from the bottom. If Exists is false, the cell is a hole in the board and never contains anything.
//
// All cells of a board are created and destroyed together with their grid and level, so they refer to each
// other by plain pointers.
class Cell : public engine::Component {
 public:
  Cell();
  ~Cell() override;
  void Describe(engine::Fields& fields) override;

  int X = 0, Y = 0;
  bool Exists = false;
  TessaryGrid* CurrentGrid = nullptr;

  // Neighbours in the column, set once the board is built; null if there is none. JustAboveCell and
  // JustBelowCell are also null if the adjacent cell is a hole.
  Cell* FirstExistingBottomCell = nullptr;  // next cell below, skipping holes; pieces fall there
  Cell* JustAboveCell = nullptr;
  Cell* JustBelowCell = nullptr;
  bool IsFloor = false;    // lowest cell of its column
  bool IsFilling = false;  // new pieces enter here

  // Returns the cells around this one, except holes: clockwise from the left, with or without the corners.
  // The first call caches them, so Exists must already have been assigned in all cells.
  std::span<Cell* const> GetCachedNeigbours(bool includeCorners = false);
  // Returns the direction from `cell` to this cell, not the other way round. None for the same cell and for
  // null.
  Direction GetDirectionTo(const Cell* cell) const;

  // Stores the cell's current position, which is the target of everything that flies to the cell. Called when
  // the board has been built or the window has been resized.
  void FreezePosition();
  engine::Vec3 GetFrozenPosition() const { return _frozenPosition; }
  engine::Vec3 GetFrozenLocalPosition() const { return _frozenLocalPosition; }

  // --- Piece ---

  Item* CurrentItem() const;
  // Puts a piece into the cell; null empties the cell. The cell and its piece always refer to each other.
  void SetCurrentItem(Item* item);
  // Whether the cell contains a piece. A piece that has been removed from the board no longer counts.
  bool HasItem() const;
  // Whether the piece in this cell can fall. Also true if the cell is empty.
  bool CanItemFallFromThisCell() const;
  // Called when the piece starts to fall from here to `target`. Notifies the item that covers this cell. If
  // the piece comes to rest in `target`, also notifies the item that covers `target`.
  void UpdateFall(Cell& target);

  // Prevents pieces from falling into the cell as long as the hold exists.
  [[nodiscard]] engine::Hold RejectsFallInside() { return FallBlockers.Take(); }
  bool CanItemsFallInside() const { return FallBlockers.IsFree(); }
  engine::HoldCounter FallBlockers{"cell closed to falls"};

  // Reserves the cell for a piece that a generator throws. Nothing else can fall into the cell until the
  // piece lands or the reservation is cancelled. Does nothing if the cell is already reserved.
  void ReserveForItem(ItemType itemType);
  bool ReservedForGeneratorItem() const { return bool(_reservation); }
  // Called when the reserved piece lands. Puts it into the cell in place of the old piece.
  void ApplyReservedItem();
  // Cancels the reservation. Called if the reserved piece can't land in the cell.
  void CancelReservation();

  // --- Item that covers the piece ---

  Item* CellItem() const;
  // Returns the item that a hit on the cell affects: the covering item or, if there is none, the piece. Null
  // if there is neither.
  Item* GetHitTarget() const;
  bool HasCellItem() const { return CellItem() != nullptr; }
  // Adds an item that covers the piece, unless the cell already has one.
  void AddCellItem(TiledEditorId id, Level& level);
  // Hits the covering item. Returns whether it was destroyed.
  bool ExplodeCellItem();
  // Hits the item that covers the cell, then removes it from the cell, even if the hit hasn't destroyed it.
  void ExplodeCellItemWithBlaster();
  void OnCellGridChange(TessaryGrid& grid);

  // --- Bubble ---

  bool HasBubble = false;
  // Whether a bubble is flying to this cell.
  bool ReservedForBubble = false;
  // Adds a bubble. `isReserved`: the bubble is still flying, so the cell is only reserved for it.
  void AddBubble(bool isReserved);
  void ApplyReservedBubble(BubbleAnimation* animation);
  // Show and hide the picture of the bubble. The bubble itself stays.
  void ShowBubble(BubbleAnimation* animation = nullptr);
  void HideBubble();
  // Pops the bubble and counts it towards its goal.
  void RemoveBubble();
  // Called when a hit on the cell doesn't pop its bubble.
  void ShakeBubble();
  // Frame in which the bubble popped; 0 before that.
  uint64_t LastBubbleRemoved = 0;
  // Returns the points for the bubble in the frame in which it pops, and 0 in all other frames.
  int GetBubbleScoreIfPossible() const;

  // --- Touch ---

  // Called when the finger touches the cell. Highlights the pieces of the cell's group.
  void ShowHighlight();

  // --- Refill ---

  // Add a group that supplies new pieces for this column. Called once the board has been built.
  void AddFillGroupId(GroupId id, int ratio);
  void AddIntervalGroupId(GroupId id);
  // Creates the next piece that enters through this cell, but doesn't put it into a cell yet. Returns null if
  // no new piece can enter now.
  Item* CreateRefillItem();

  // Returns a description such as "[Cell: X=1, Y=2]".
  std::string ToString() const;

  // Parts of the cell's template (assets/templates/Board/cell.json).
  engine::Link<engine::BoxCollider> Collider;
  engine::Link<engine::Sprite> BubbleSpriteRenderer;
  // Pictures of the frame, numbered like the keys of a numeric keypad: 1 is the lower left corner, 5 the cell
  // itself and 9 the upper right corner. The first entry has the number 1.
  std::vector<engine::Link<engine::Sprite>> Borders;

 private:
  using Neighbours = engine::FixedList<Cell*, 8>;
  Neighbours CalculateNeigbours(bool includeCorners) const;
  void PlaceReservedItem(ItemType itemType);
  void PlayPopAnimation();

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
