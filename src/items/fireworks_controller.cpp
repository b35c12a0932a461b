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

// Chooses a random piece among those with the best priority, which is the lowest value. In a covered cell,
// only the cover can be chosen.
Item* FireworksController::GetRandomTargetItem() {
  std::vector<Item*> best;
  FireworksPriority bestPriority = FireworksPriority::P2_Hinted;  // the worst one, until a target is found
  for (const Cell* cell : LevelBuilder::ActiveLevel()->CurrentGrid->WalkOnExistings()) {
    Item* item = cell->HasItem() ? cell->CurrentItem() : nullptr;
    if (cell->HasCellItem()) item = cell->CellItem();
    const FireworksPriority priority = item ? item->GetFireworksPriority() : FireworksPriority::NA;
    if (priority == FireworksPriority::NA || priority > bestPriority) continue;
    if (priority < bestPriority) best.clear();
    bestPriority = priority;
    best.push_back(item);
  }
  if (best.empty()) return nullptr;
  Item* item = best[size_t(engine::Random::Gameplay().Range(0, int(best.size())))];
  item->SelectedByFireworks();
  return item;
}

}  // namespace game
