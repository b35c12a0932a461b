#include "items/special_item.h"

#include "board/cell.h"
#include "board/fall_manager.h"
#include "board/jelly_manager.h"
#include "board/level.h"
#include "board/tap_listener.h"
#include "board/tessary_grid.h"
#include "engine/animator.h"
#include "engine/fields.h"
#include "items/can_cast_shadow_component.h"
#include "play/particle_player.h"
#include "play/particle_pool.h"

namespace game {
using engine::Hold;

namespace {

// Seconds until the cubes of the tapped group have merged and the special item becomes visible.
constexpr float AppearDelay = 0.3f;
// Drawing order offsets that put a special item in front of its neighbours while it can merge into a combo.
// `HintOrder`: for its glow; `HintedItemOrder`: for the item itself.
constexpr int HintOrder = 150, HintedItemOrder = 152;
// Drawing order in front of all other pieces.
constexpr int FrontOrder = 15000;

}  // namespace

void SpecialItem::Describe(engine::Fields& fields) {
  SpriteBasedItem::Describe(fields);
  fields("CurrentAnimator", CurrentAnimator);
}

void SpecialItem::AfterPoolInit() {
  SpriteBasedItem::AfterPoolInit();
  _lastCell = nullptr;
  CanNotJoinToCombo = SpecialItemCanOnlyExplodeSelf = false;
  if (CanCastShadowComponent* shadow = GetShadowCaster()) shadow->HideShadow();
}

void SpecialItem::PlaySpecialItemCreationAnimation() {
  CurrentAnimator->Play("Appear");
  engine::CallLater(*this, AppearDelay, [this] {
    if (CurrentCell()) ParticlePool::PlayParticle(&ParticlePool::SpecialItemCreationParticle, *this);
  });
}

// --- Cell and drawing order ---

void SpecialItem::SetCurrentCell(Cell* cell) {
  SpriteBasedItem::SetCurrentCell(cell);
  if (cell) _lastCell = *cell;
}

void SpecialItem::OnCellChanged() {
  SpriteBasedItem::OnCellChanged();
  if (!IsActive) DisplayComboHint(false);
}

void SpecialItem::OnSubItemCreated() { Host().SetPosition(CurrentCell()->GetFrozenLocalPosition()); }

void SpecialItem::ChangeSorting(Sorting sorting) {
  if (_currentComboHintParticle) {
    _currentComboHintParticle->Sort(sorting.Above(HintOrder));
    sorting = sorting.Above(HintedItemOrder);
  }
  SpriteBasedItem::ChangeSorting(sorting);
}

void SpecialItem::BringToFront() {
  ChangeSorting({game::GetSorting(DefinedSorting::Collecting).LayerId, FrontOrder});
}

void SpecialItem::SendToBack() { OnCellChanged(); }

// --- Explosion ---

bool SpecialItem::TryExplode(bool forceSameFrame) {
  if (AlreadyHit(forceSameFrame)) return false;
  DisplayComboHint(false);
  if (SpecialItemCanOnlyExplodeSelf) return true;  // the caller then removes the piece
  // A falling piece explodes in its current cell, even if its picture hasn't arrived there yet.
  StopOtherAnimations();
  Host().SetPosition(CurrentCell()->GetFrozenLocalPosition());
  if (CanCastShadowComponent* shadow = GetShadowCaster()) shadow->HideShadow();
  CurrentAnimator->Play("Explode");
  _explosion = StartRoutine(Explode());
  return true;
}

void SpecialItem::StartExplode() {
  if (SpecialItemCanOnlyExplodeSelf) SpriteBasedItem::StartExplode();
}

engine::Routine SpecialItem::Explode() {
  Hold inAction = CurrentLevel->JellyItemManager->WaitSpecialItem();
  Hold cell = ShouldRejectFallInside() ? CurrentCell()->RejectsFallInside() : Hold();
  Hold animation = FallManager::IncreaseMechanicAnimation();
  ScoreGained = GetScore();
  co_await ExplodeCells();
  animation.Release();
  cell.Release();
  inAction.Release();  // must be the last one, because this can end the turn
  AfterExplosion();
}

engine::Routine SpecialItem::RemoveLater(float seconds) {
  co_await engine::Seconds(seconds);
  RemoveSelf();
}

void SpecialItem::OnBeforeRemove() {
  DisplayComboHint(false);
  SpriteBasedItem::OnBeforeRemove();
  _currentMoveToSpecialItemAnimation.ResetMe();
  // Stops the routines immediately. Otherwise, their holds would keep the turn from ending until the node is
  // deactivated.
  StopRoutines();
}

// --- Hits ---

// Hits a cell with this special item.
bool SpecialItem::ExplodeBySpecialItem(Cell* cell, MatchGroup* group) {
  if (!cell || !cell->Exists) return false;
  const engine::Ref<Item> struck = cell->GetHitTarget();
  if (!struck || !struck->CanBeExplodedBySpecialItem()) {
    cell->ShakeBubble();
    return false;
  }
  struck->PreventRaiseScore();
  struck->InformToBeExplodedBySpecialItem(this,
                                          _lastCell ? _lastCell->GetDirectionTo(cell) : Direction::None);
  if (CurrentLevel->CurrentGrid->ExplodeCell(cell, group)) return true;
  // The piece has survived. It has to add its own points if something else destroys it later.
  if (struck) struck->AllowRaiseScore();
  return false;
}

int SpecialItem::GetScoreForSpecialItem(const Item* item, const Cell& cell) {
  return item && !item->IsSpecialItem() ? item->GetScore() + cell.GetBubbleScoreIfPossible() : 0;
}

void SpecialItem::Hit(Cell* cell, MatchGroup* group) {
  if (!cell) return;
  if (const Item* cover = cell->CellItem()) {
    if (ExplodeBySpecialItem(cell)) ScoreGained += cover->GetScore();
    return;
  }
  // Stays valid after the hit: pieces that are removed exist until the end of the frame.
  const Item* item = cell->HasItem() ? cell->CurrentItem() : nullptr;
  const int score = item ? item->GetScore() : 0;
  const bool isDestroyed = ExplodeBySpecialItem(cell, group);
  if (isDestroyed) {
    ScoreGained += GetScoreForSpecialItem(item, *cell);
  } else if (cell->HasItem()) {
    // The piece has survived, but some pieces earn points for each hit.
    const Item& left = *cell->CurrentItem();
    if (left.CanGenerateScoreOnEachTryExplode() && left.CanGenerateScoreThisTurn()) ScoreGained += score;
  } else if (item && item->CanGenerateScoreWithoutExplode()) {
    // The piece has removed itself, such as the last light of a billboard. Its points only count if the
    // explosion has already earned some.
    if (ScoreGained > 0) ScoreGained += score;
  }
}

// --- Combos and automatic explosions ---

void SpecialItem::DisplayComboHint(bool canGenerateCombo) {
  if (canGenerateCombo == bool(_currentComboHintParticle)) return;
  if (!canGenerateCombo) return std::exchange(_currentComboHintParticle, nullptr)->SoftStop();
  _currentComboHintParticle = ParticlePool::PlayParticle(&ParticlePool::ComboHintParticle, *this);
  if (const Cell* cell = CurrentCell()) ChangeSorting(GetItemSorting(cell->Y));
}

engine::Tween SpecialItem::MoveToComboItem(Cell& target) {
  StopOtherAnimations();
  return _currentMoveToSpecialItemAnimation.MoveTo(*this, target);
}

engine::Routine SpecialItem::StartAutoExplode(engine::Tween blocker) {
  // All holds are released when this routine ends. This one is declared first, because it has to be released
  // last: its release ends the turn.
  const Hold inAction = CurrentLevel->JellyItemManager->WaitSpecialItem();
  const Hold taps = TapListener::Instance() ? TapListener::Instance()->IncreaseBlockRequests() : Hold();
  const Hold falls = ShouldBlockFalls() ? FallManager::IncreaseWaitingFallBlocker() : Hold();
  const Hold animation = FallManager::IncreaseMechanicAnimation();
  co_await blocker;
  OnExplodeSelf();
  Cell* cell = CurrentCell();
  if (cell && !cell->HasCellItem()) ExplodeBySpecialItem(cell);
  co_await _explosion;
}

}  // namespace game
