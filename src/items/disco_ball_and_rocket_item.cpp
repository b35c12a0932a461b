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

// Upper rows first, each from the left.
int Turn(const Ref<SpecialItem>& item) {
  const Cell* cell = item ? item->CurrentCell() : nullptr;
  return cell ? cell->X - 1000 * cell->Y : 0;
}

// It goes where its colour is collected, else it is just gone.
void TakeAway(Level& level, Cell& cell, Item& item) {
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

// Whatever has fallen in. A piece of several cells can't change in one of them.
bool DiscoBallAndRocketItem::CanTake(const Item& found, const Item* aimedAt) const {
  return KindOf(found.GetItemType()).Size == 1;
}

engine::Tween DiscoBallAndRocketItem::OnRayReached(Cell& cell, Item& item) {
  TakeAway(*CurrentLevel, cell, item);
  SpecialItem* made = CreateSpecialItem(cell);
  if (!made) return {};
  made->CanNotJoinToCombo = true;
  cell.SetCurrentItem(made);
  CanCastShadowComponent::CastShadowIfPossible(cell);
  ParticlePool::PlayParticle(&ParticlePool::RemainingMoveReplaceParticle, cell.GetFrozenPosition());
  _changedItems.emplace_back(made);
  return {};
}

SpecialItem* DiscoBallAndRocketItem::CreateSpecialItem(const Cell& cell) {
  HorizontalRocketItem* rocket =
      CurrentLevel->CurrentLevelBuilder->CreateRandomRocket(cell.GetFrozenPosition());
  if (rocket) rocket->AllowBlockFalls();
  return rocket;
}

engine::Routine DiscoBallAndRocketItem::DoDiscoExpldoes(std::vector<Ref<Cell>> targets) {
  AcceptFallsInGroup();
  co_await engine::Seconds(0.7f);
  std::ranges::stable_sort(_changedItems, {}, Turn);
  for (const Ref<SpecialItem>& item : _changedItems) {
    if (!item) continue;  // another one has set it off
    if (item->CurrentCell() && item->CurrentCell()->HasCellItem()) {
      item->CanNotJoinToCombo = false;  // it was covered meanwhile: it stays on the board
      continue;
    }
    co_await item->StartAutoExplode({});
    if (Pause() > 0) co_await engine::Seconds(Pause());
  }
}

void DiscoBallAndRocketItem::AfterExplosion() {
  ScoreManager::RaiseScore(ScoreGained + ComboMergeScores);  // they count twice: ScoreGained holds them
  RemoveSelf();
}

}  // namespace game
