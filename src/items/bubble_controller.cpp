#include "items/bubble_controller.h"

#include "board/cell.h"
#include "board/level.h"
#include "board/level_builder.h"
#include "board/tessary_grid.h"
#include "engine/chance.h"
#include "engine/loop.h"
#include "items/item.h"

namespace game {

Cell* BubbleController::GetRandomCell() {
  const uint64_t frame = engine::Loop::CurrentFrame();
  if (_latestFrame != frame) {
    _latestFrame = frame;
    _availableCellList.clear();
    for (Cell* cell : LevelBuilder::ActiveLevel()->CurrentGrid->WalkOnExistings())
      if (CanTakeBubble(*cell)) _availableCellList.push_back(cell);
    engine::Chance::Rules().Shuffle(_availableCellList);
  }
  if (_availableCellList.empty()) return nullptr;
  Cell* cell = _availableCellList.back();
  _availableCellList.pop_back();
  return cell;
}

bool BubbleController::CanTakeBubble(const Cell& cell) {
  return cell.Exists && !cell.HasBubble && !cell.ReservedForBubble && !cell.HasCellItem() &&
         (!cell.HasItem() || cell.CurrentItem()->CanBeInsideBubble());
}

}  // namespace game
