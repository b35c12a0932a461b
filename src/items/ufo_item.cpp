#include "items/ufo_item.h"

#include "board/cell.h"
#include "board/fall_manager.h"
#include "board/level.h"
#include "board/tessary_grid.h"
#include "engine/animator.h"
#include "engine/fields.h"
#include "engine/loop.h"
#include "engine/random.h"
#include "items/fireworks_controller.h"
#include "items/item_resources.h"
#include "play/collect_animation.h"
#include "play/swap_animation.h"
#include "shell/slow_check_time.h"

namespace game {
namespace {

const engine::Register<UfoItem> registered{"UfoItem"};

// Added to the drawing order, because the saucer hovers over the pieces around it.
constexpr int HoverOrder = 200;

// Returns the lowest cell with a piece in this column, from `cell` upwards; null if there is none.
const Cell* FindOccupiedCell(const Cell* cell) {
  while (cell && !(cell->Exists && cell->HasItem()))
    cell = cell->CurrentGrid->GetCellWithDirection(cell, Direction::Up);
  return cell;
}

}  // namespace

void UfoItem::Describe(engine::Fields& fields) {
  SpriteBasedItem::Describe(fields);
  fields("CurrentAnimator", CurrentAnimator);
  fields("SwapAnimation", SwapAnimation);
}

void UfoItem::OnItemCreated(Level& level) {
  SpriteBasedItem::OnItemCreated(level);
  FireworksController::Instance()->RegisterToy(*this);
  _lastTurnNo = level.TurnNo();
  CurrentAnimator->Play("UfoItemIdleAnimation", engine::Random::Visuals().Value());
}

void UfoItem::ChangeSorting(Sorting sorting) { SpriteBasedItem::ChangeSorting(sorting.Above(HoverOrder)); }

void UfoItem::OnFrame() {
  if (SlowCheckTime::ShouldPass()) return;  // skips this frame
  if (IsMoving() || SwapAnimation->Running()) return;
  if (CanBeRescued()) {
    CurrentLevel->PreCheckDecreaseGoal(ItemType::Ufo);
    CurrentCell()->CurrentGrid->ExplodeCell(CurrentCell());
  } else if (_shouldMoveUp && IsReadyToRise()) {
    Rise();
  }
}

// --- Rising ---

void UfoItem::TouchOccured() {
  const int turn = CurrentLevel->TurnNo();
  _lastExplodeTime = engine::Loop::CurrentFrame();
  if (std::exchange(_lastTurnNo, turn) != turn) _shouldMoveUp = true;
}

// Whether the explosions triggered by the tap are over and nothing below the saucer is moving.
bool UfoItem::IsReadyToRise() const {
  const Cell* cell = CurrentCell();
  if (!cell || _lastExplodeTime == engine::Loop::CurrentFrame() || FallManager::AreThereMechanicAnimations())
    return false;
  for (; cell; cell = cell->FirstExistingBottomCell)
    if (cell->HasItem() && cell->CurrentItem()->IsMoving()) return false;
  return true;
}

void UfoItem::Rise() {
  const Cell* above = CurrentCell()->CurrentGrid->GetCellWithDirection(CurrentCell(), Direction::Up);
  _shouldMoveUp = false;
  if (!above || !above->Exists || above->ReservedForGeneratorItem()) return;

  const Cell* next = FindOccupiedCell(above);
  Item* item = next ? next->CurrentItem() : nullptr;
  if (item && !item->CanFall()) return;
  // The piece to swap with hasn't arrived yet, so the saucer tries again later.
  if (next != above || item->IsMoving()) {
    _shouldMoveUp = true;
    return;
  }
  const ItemType type = item->GetItemType();
  if (type == ItemType::GiantDuck || type == ItemType::Ufo) return;
  SwapAnimation->Swap(*item);
  PlayAudio(0);
  CurrentAnimator->Play("UfoItemSwapAnimation");
}

// --- Rescue ---

bool UfoItem::CanBeRescued() const {
  const Cell* cell = CurrentCell();
  return cell && cell->IsFloor && !cell->HasCellItem();
}

CollectAnimation* UfoItem::GetCollectItem() {
  CollectAnimation* flight = PrepareFlight(CurrentCell()->GetFrozenPosition(), {}, Resources->Animators[0]);
  flight->FallBlocker = CurrentCell()->RejectsFallInside();
  return flight;
}

void UfoItem::StartExplode() {
  Item::PlayOnExplodeStartedAnimation();
  SpriteBasedItem::StartExplode();
}

void UfoItem::ExplodeByBlasterItem() {
  if (CurrentCell()) CurrentCell()->RemoveBubble();
}

}  // namespace game
