#include "items/bubble_controller.h"

#include "board/cell.h"
#include "board/level.h"
#include "board/level_builder.h"
#include "board/tessary_grid.h"
#include "engine/loop.h"
#include "engine/random.h"
#include "items/item.h"

namespace game {
namespace {

// Whether the piece never leaves its cell. Also true for a cage or wall around such a piece.
bool IsPermanent(const Item& item) {
  const Item* inner = item.GetSubItem();
  return item.IsPermanent() || (inner && inner->IsPermanent());
}

// Whether pieces can still fall into the cell from above, with no permanent piece in between.
bool CanStillBeFilled(const Cell& cell) {
  if (cell.IsFilling) return true;
  const TessaryGrid& grid = *cell.CurrentGrid;
  for (int y = cell.Y + 1; y < grid.Height; ++y) {
    const Cell* above = grid.At(cell.X, y);
    if (!above->Exists) continue;
    if (above->HasItem() && IsPermanent(*above->CurrentItem())) return false;
    if (above->IsFilling) return true;
  }
  return false;
}

}  // namespace

void BubbleController::FindAvailableCells() {
  _availableCellList.clear();
  for (Cell* cell : LevelBuilder::ActiveLevel()->CurrentGrid->WalkOnExistings())
    if (CanTakeBubble(*cell)) _availableCellList.push_back(cell);
  engine::Random::Gameplay().Shuffle(_availableCellList);
}

// Removes the returned cell from the list, so that no other bubble gets it in this frame.
Cell* BubbleController::GetRandomCell() {
  const uint64_t frame = engine::Loop::CurrentFrame();
  if (_latestFrame != frame) {
    _latestFrame = frame;
    FindAvailableCells();
  }
  while (!_availableCellList.empty()) {
    Cell* cell = _availableCellList.back();
    _availableCellList.pop_back();
    if (CanTakeBubble(*cell)) return cell;  // soap may have taken the cell in the meantime
  }
  return nullptr;
}

bool BubbleController::CanTakeBubble(const Cell& cell) {
  if (!cell.Exists || cell.HasBubble || cell.ReservedForBubble || cell.HasCellItem()) return false;
  return cell.HasItem() ? cell.CurrentItem()->CanBeInsideBubble() : CanStillBeFilled(cell);
}

}  // namespace game
