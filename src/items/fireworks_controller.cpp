#include "items/fireworks_controller.h"

#include <algorithm>

#include "board/cell.h"
#include "board/level.h"
#include "board/level_builder.h"
#include "board/tessary_grid.h"
#include "engine/chance.h"
#include "engine/loop.h"

namespace game {

bool FireworksController::IsUnderToy(const Cell& cell) const {
  return std::any_of(_toyList.begin(), _toyList.end(), [&](engine::Ref<Item> toy) {
    const Cell* above = toy ? toy->CurrentCell() : nullptr;
    return above && above->X == cell.X && above->Y > cell.Y;
  });
}

Item* FireworksController::GetRandomTargetItem() {
  if (_latestUpdate != engine::Loop::CurrentFrame()) PreparePriorityLists();
  const auto best = std::find_if(_priorityList.begin(), _priorityList.end(),
                                 [](const std::vector<Item*>& items) { return !items.empty(); });
  if (best == _priorityList.end()) return nullptr;
  const int drawn = engine::Chance::Rules().Range(0, int(best->size()));
  Item* item = (*best)[size_t(drawn)];
  const auto priority = static_cast<FireworksPriority>(best - _priorityList.begin());
  const FireworksPriority next = item->SelectedByFireworks();
  if (next != priority) {
    best->erase(best->begin() + drawn);
    AddItemToPriorityList(next, *item);
  }
  return item;
}

void FireworksController::PreparePriorityLists() {
  _latestUpdate = engine::Loop::CurrentFrame();
  for (std::vector<Item*>& items : _priorityList) items.clear();
  for (const Cell* cell : LevelBuilder::ActiveLevel()->CurrentGrid->WalkOnExistings()) {
    Item* item = cell->HasCellItem() ? cell->CellItem() : cell->HasItem() ? cell->CurrentItem() : nullptr;
    if (item) AddItemToPriorityList(item->GetFireworksPriority(), *item);
  }
}

void FireworksController::AddItemToPriorityList(FireworksPriority priority, Item& item) {
  if (priority != FireworksPriority::NA) _priorityList[size_t(Index(priority))].push_back(&item);
}

}  // namespace game
