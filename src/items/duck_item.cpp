#include "items/duck_item.h"

#include <string>

#include "board/cell.h"
#include "board/fall_manager.h"
#include "board/item_description.h"
#include "board/level.h"
#include "board/tessary_grid.h"
#include "engine/loop.h"
#include "engine/sprite.h"
#include "items/fireworks_controller.h"
#include "items/item_resources.h"
#include "levels/item_catalogue.h"
#include "shell/slow_check_time.h"

namespace game {
namespace {

using engine::Ease;

const engine::Register<DuckItem> registered{"DuckItem"};

// Counts ducks that are rescued in quick succession, so that they leave one by one.
struct Rescues {
  int PendingCount = 0;
  double LastActionTime = -1;
};
engine::PerRun<Rescues> rescues;

int GetDelayerCount() {
  const double now = engine::Loop::Instance()->Now();
  rescues->PendingCount = now - rescues->LastActionTime > 0.1 ? 0 : rescues->PendingCount + 1;
  rescues->LastActionTime = now;
  return rescues->PendingCount;
}

}  // namespace

void DuckItem::Configure(const ItemDescription& description) {
  const int variant = VariantOf(ItemType::Duck, description.TiledEditorId);
  if (variant >= 0)
    CurrentSpriteRenderer->Picture = engine::Picture("items/duck_" + std::to_string(variant + 1));
}

void DuckItem::OnItemCreated(Level& level) {
  SpriteBasedItem::OnItemCreated(level);
  FireworksController::Instance()->RegisterToy(*this);
}

// --- Rescue ---

void DuckItem::OnFrame() {
  if (_inExplodeState || SlowCheckTime::ShouldPass() || IsMoving() || !CanBeRescued()) return;
  CurrentLevel->PreCheckDecreaseGoal(GetItemType());
  _inExplodeState = true;
  StartRoutine(PlayDuckRescue());
}

bool DuckItem::CanBeRescued() const {
  const Cell* cell = CurrentCell();
  return cell && cell->IsFloor && !cell->HasCellItem();
}

float DuckItem::NextRescueDelay() const { return 0.41f + 0.1f * float(GetDelayerCount()); }

engine::Routine DuckItem::PlayDuckRescue() {
  const engine::Hold rescue = FallManager::IncreaseStatAnimation();
  ChangeSorting(game::GetSorting(DefinedSorting::PlayDuckSorting));
  if (Resources) Resources->PlayParticle(0, Host().WorldPosition() + RescueEffectOffset());
  PlayAudio(0);
  constexpr Squash steps[] = {
      {0.8f, 0.1f, 0, Ease::OutQuad}, {1.1f, 0.08f, 0, Ease::InQuad}, {1, 0.03f, 0, Ease::OutQuad}};
  Bounce(steps);
  co_await engine::Seconds(NextRescueDelay());
  // If something has covered the duck in the meantime, the duck has to wait again.
  if (CanBeRescued()) CurrentCell()->CurrentGrid->ExplodeCell(CurrentCell());
  _inExplodeState = false;
  OnCellChanged();  // restores the drawing order if the duck is still there
}

CollectAnimation* DuckItem::GetCollectItem() {
  return PrepareFlight(Host().WorldPosition(), CurrentSpriteRenderer->Picture);
}

void DuckItem::ExplodeByBlasterItem() {
  if (CurrentCell()) CurrentCell()->RemoveBubble();
}

// --- Bounces ---

void DuckItem::OnFallEnded() {
  ChangeSorting(GetSorting().Above(LandingSortingOffset()));
  constexpr Squash steps[] = {{0.9f, 0.08f, -0.05f, Ease::OutQuad},
                              {1.03f, 0.08f, 0.03f, Ease::InOutQuad},
                              {1, 0.08f, 0, Ease::OutQuad}};
  Bounce(steps).OnComplete([this] { OnCellChanged(); });
}

// Squashes and stretches the duck. Its lower edge stays in place, except when the duck jumps.
engine::Sequence DuckItem::Bounce(std::span<const Squash> steps) {
  _bounce.Kill();
  engine::Node& moved = *RelativeContainer;
  engine::Sequence bounce;
  for (const Squash& step : steps) {
    bounce.Append(engine::ScaleTo(moved, {1 / step.YScale, step.YScale, 1}, step.Seconds).SetEase(step.Ease));
    bounce.Join(
        engine::MoveToY(moved, (step.YScale - 1) * 0.5f + step.Jump, step.Seconds).SetEase(step.Ease));
  }
  bounce.SetOwner(*this);
  _bounce = bounce;
  return bounce;
}

}  // namespace game
