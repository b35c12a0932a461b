#include "board/jelly_manager.h"

#include <algorithm>

#include "board/cell.h"
#include "board/level.h"
#include "engine/random.h"
#include "items/jelly_item.h"
#include "items/solid_color_item.h"

namespace game {
namespace {

// Whether jelly can spread into the cell: the cell must be empty or hold a cube.
bool CanBeCaptured(const Cell& cell) {
  if (!cell.HasItem()) return true;
  const Item& item = *cell.CurrentItem();
  return item.CanBeCapturedByJelly() && !cell.ReservedForGeneratorItem() && IsCube(item.GetItemType());
}

bool IsHintedCube(const Cell& cell) {
  return cell.HasItem() && static_cast<const SolidColorItem*>(cell.CurrentItem())->IsHinted();
}

}  // namespace

JellyManager::JellyManager(Level& level) : _level(level) {
  SpecialItemsInAction.OnFree = [this] { _level.ExplodeEnded(); };
}

void JellyManager::Add(JellyItem& jellyItem) {
  _items.emplace_back(jellyItem);
  _level.IncreaseGoal(ItemType::Jelly);
}

void JellyManager::Remove(JellyItem& jellyItem) {
  std::erase_if(_items, [&](const engine::Ref<JellyItem>& item) { return !item || item == &jellyItem; });
}

void JellyManager::InformJellyExplode() { _jellyExplodedAtMove = _level.MovesUserPerformed(); }

// Spreads one jelly, unless jelly was destroyed during this move, no moves are left, or spreading is
// disabled. Avoids cubes whose group would create a special item. Replaces such a cube only if no jelly can
// spread anywhere else.
void JellyManager::Spread() {
  const bool wasDestroyed = _jellyExplodedAtMove == _level.MovesUserPerformed();
  if (wasDestroyed || SpreadBlockers.IsHeld() || _level.MovesLeft() == 0) return;
  _candidateCells.clear();
  _candidateCellsHinted.clear();
  for (const engine::Ref<JellyItem>& jelly : _items) {
    Cell* from = jelly ? jelly->CurrentCell() : nullptr;
    if (!from || from->HasCellItem()) continue;
    for (Cell* to : from->GetCachedNeigbours()) {
      if (to->HasCellItem() || !CanBeCaptured(*to)) continue;
      (IsHintedCube(*to) ? _candidateCellsHinted : _candidateCells).push_back({from, to});
    }
  }
  const auto& candidates = _candidateCells.empty() ? _candidateCellsHinted : _candidateCells;
  if (candidates.empty()) return;
  const CellPairs& picked = candidates[size_t(engine::Random::Gameplay().Range(0, int(candidates.size())))];
  if (auto* jelly = dynamic_cast<JellyItem*>(picked.FromCell->CurrentItem()))
    jelly->PlayJellySpread(*picked.ToCell);
}

}  // namespace game
