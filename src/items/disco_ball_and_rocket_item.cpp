#include "items/disco_ball_and_rocket_item.h"

#include <algorithm>

#include "board/cell.h"
#include "board/level.h"
#include "board/level_builder.h"
#include "items/can_cast_shadow_component.h"
#include "items/collector_items_controller.h"
#include "items/horizontal_rocket_item.h"
#include "levels/item_catalogue.h"
#include "play/particle_pool.h"
#include "play/score_manager.h"

namespace game {
using engine::Ref;

namespace {

const engine::Register<DiscoBallAndRocketItem> registered{"DiscoBallAndRocketItem"};

constexpr float FirstExplosionDelay = 0.7f;

// Sort key of the explosions: row by row from the top, each from left to right.
int GetSortKey(const Ref<SpecialItem>& item) {
  const Cell* cell = item ? item->CurrentCell() : nullptr;
  return cell ? cell->X - 1000 * cell->Y : 0;
}

// Removes a piece that is about to be replaced. If a blaster or wall collects its colour, the piece flies
// there.
void RemoveReplacedItem(Level& level, Cell& cell, Item& item) {
  const ItemType type = item.GetItemType();
  if (!item.IsSpecialItem()) level.DecreaseItemCountOnGrid(type);
  if (level.CanBeCollected(type)) level.DecreaseGoal(type);
  const auto* collectors = CollectorItemsController::Instance();
  if (collectors && collectors->CanBeCollected(item.GetMatchType()))
    item.StartCollectToItem(&cell, false);
  else
    item.RemoveSelf();
}

}  // namespace

// Accepts any piece that covers a single cell, even if it fell into the targeted cell after the ray was sent.
// Ducks and saucers can't be transformed, because they only leave the board at the bottom.
bool DiscoBallAndRocketItem::CanAffect(const Item& currentItem, const Item* originalItem) const {
  return GetItemInfo(currentItem.GetItemType()).Size == 1 && currentItem.CanBeExplodedBySpecialItem();
}

// Replaces the piece with a special item. Returns an empty tween, because the new piece doesn't tremble.
engine::Tween DiscoBallAndRocketItem::OnRayReached(Cell& cell, Item& item) {
  RemoveReplacedItem(*CurrentLevel, cell, item);
  SpecialItem* specialItem = CreateSpecialItem(cell);
  if (!specialItem) return {};
  specialItem->CanNotJoinToCombo = true;
  cell.SetCurrentItem(specialItem);
  CanCastShadowComponent::CastShadowIfPossible(cell);
  ParticlePool::PlayParticle(&ParticlePool::RemainingMoveReplaceParticle, cell.GetFrozenPosition());
  _changedItems.emplace_back(specialItem);
  return {};
}

SpecialItem* DiscoBallAndRocketItem::CreateSpecialItem(const Cell& cell) {
  HorizontalRocketItem* rocket =
      CurrentLevel->CurrentLevelBuilder->CreateRandomRocket(cell.GetFrozenPosition());
  if (rocket) rocket->AllowBlockFalls();
  return rocket;
}

// Explodes the new special items one after another.
engine::Routine DiscoBallAndRocketItem::DoDiscoExpldoes(std::vector<Ref<Cell>> targets) {
  AcceptFallsInGroup();
  co_await engine::Seconds(FirstExplosionDelay);
  std::ranges::stable_sort(_changedItems, {}, GetSortKey);
  for (const Ref<SpecialItem>& item : _changedItems) {
    if (!item) continue;  // already triggered by another explosion
    if (item->CurrentCell() && item->CurrentCell()->HasCellItem()) {
      item->CanNotJoinToCombo = false;  // it has been covered in the meantime and stays on the board
      continue;
    }
    co_await item->StartAutoExplode({});
    if (Pause() > 0) co_await engine::Seconds(Pause());
  }
}

// Adds the points to the player's score, then removes the combo. The points of the merged items are
// intentionally added twice: ScoreGained already includes them.
void DiscoBallAndRocketItem::AfterExplosion() {
  ScoreManager::RaiseScore(ScoreGained + ComboMergeScores);
  RemoveSelf();
}

}  // namespace game
