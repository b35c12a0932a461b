#include "items/fireworks_controller.h"

#include <algorithm>

#include "board/cell.h"
#include "board/level.h"
#include "board/level_builder.h"
#include "board/tessary_grid.h"
#include "engine/random.h"

namespace game {

bool FireworksController::IsUnderToy(const Cell& cell) const {
  return std::any_of(_toyList.begin(), _toyList.end(), [&](engine::Ref<Item> toy) {
    const Cell* above = toy ? toy->CurrentCell() : nullptr;
    return above && above->X == cell.X && above->Y > cell.Y;
  });
}

// Chooses a random piece among the best targets. In a covered cell, only the cover can be chosen.
Item* FireworksController::GetRandomTargetItem() {
  std::vector<Item*> best;
  FireworksPriority lowest = FireworksPriority::P2_Hinted;
  for (const Cell* cell : LevelBuilder::ActiveLevel()->CurrentGrid->WalkOnExistings()) {
    Item* item = cell->HasCellItem() ? cell->CellItem() : cell->HasItem() ? cell->CurrentItem() : nullptr;
    const FireworksPriority priority = item ? item->GetFireworksPriority() : FireworksPriority::NA;
    if (priority == FireworksPriority::NA || priority > lowest) continue;
    if (priority < lowest) best.clear();
    lowest = priority;
    best.push_back(item);
  }
  if (best.empty()) return nullptr;
  Item* item = best[size_t(engine::Random::Gameplay().Range(0, int(best.size())))];
  item->SelectedByFireworks();
  return item;
}

}  // namespace game
