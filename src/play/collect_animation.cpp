#include "play/collect_animation.h"

#include <algorithm>

#include "board/cell.h"
#include "board/fall_manager.h"
#include "board/level.h"
#include "engine/animator.h"
#include "engine/fields.h"
#include "engine/node.h"
#include "engine/sprite.h"
#include "play/auto.h"
#include "play/collect_manager.h"
#include "play/collect_strategy.h"
#include "play/particle_player.h"
#include "play/tessary_top_panel.h"
#include "shell/object_pool.h"
#include "ui/shared_image_library.h"

namespace game {
namespace {
const engine::Register<CollectAnimation> registered{"CollectAnimation"};
}

void CollectAnimation::Describe(engine::Fields& fields) {
  fields("CollectSpriteRenderer", CollectSpriteRenderer);
  fields("CollectAnimator", CollectAnimator);
  fields("ShadowSortingGroup", ShadowSortingGroup);
  fields("SortingGroup", SortingGroup);
  fields("AnimationTransform", AnimationTransform);
}

CollectAnimation& CollectAnimation::Prepare(Level& level, ItemType goalType, Sorting sorting,
                                            engine::Picture picture, Cell* cell) {
  CurrentLevel = level;
  // Before CountAsFlying, because this check adds 1 for the piece to the number of those in flight.
  level.PreCheckDecreaseGoal(goalType);
  if (_isPrepared) return *this;
  _isPrepared = true;
  GoalType = goalType;
  ReferencedCell = cell;
  CountAsFlying();
  if (!picture) picture = SharedImageLibrary::GetGoalSpriteByItemType(goalType);
  AimAtGoal(picture);
  ShowPicture(picture, sorting);
  if (auto* manager = CollectManager::Instance()) manager->Register(*this);
  return *this;
}

// Counts the piece as flying to its goal, and no longer as a piece on the board.
void CollectAnimation::CountAsFlying() {
  CurrentLevel->DecreaseItemCountOnGrid(GoalType);
  ++CurrentLevel->ToGoalToItemCounts[size_t(engine::Index(GoalType))];
  CurrentLevel->StopRefillIfNeeded(GoalType);
  _levelEndBlocker = FallManager::IncreaseStatAnimation();
}

// Sets the target position and scale so that, on arrival, the picture exactly covers the goal's picture.
void CollectAnimation::AimAtGoal(engine::Picture picture) {
  TopPanel = CurrentLevel->CurrentTopPanel;
  if (!TopPanel) return;
  TopPanelGoalId = TopPanel->FindGoalIndex(GoalType);
  TargetPosition = TopPanel->GoalImage(TopPanelGoalId).WorldPosition();
  const engine::Vec2 size = picture ? picture.Size() : engine::Vec2(1, 1);
  GoalImageScale = TopPanel->WorldScaleOfGoalImage(TopPanelGoalId) / std::max(size.x, size.y);
}

void CollectAnimation::ShowPicture(engine::Picture picture, Sorting sorting) {
  Host().SetScale(1);
  if (CollectSpriteRenderer) {
    CollectSpriteRenderer->SetEnabled(true);
    CollectSpriteRenderer->Picture = picture;
    sorting.ApplyTo(CollectSpriteRenderer->Host());
  }
  if (ShadowSortingGroup) sorting.Above(-1).ApplyTo(*ShadowSortingGroup);
}

void CollectAnimation::StartAnimation() { StartRoutine(StartLater()); }

// Starts the flight one frame later, because CollectManager first determines the order of all collected
// pieces.
engine::Routine CollectAnimation::StartLater() {
  co_await engine::NextFrame();
  if (TopPanel) TopPanel->IncreaseActiveCollectAnimationtCount(TopPanelGoalId);
  ICollectStrategy::For(GoalType).StartAnimation(*this);
}

void CollectAnimation::SetParticle(ParticlePlayer& particle) {
  _particlePlayer = particle;
  particle.Host().SetParent(&Host(), engine::Keep::Local);
  particle.Host().SetPosition(engine::Vec3(0, 0, 0));
}

void CollectAnimation::DownAnimationEnded() {
  UpdateSortingAfterDownAnimation();
  StartCurve(engine::Ease::OutQuad);
}

void CollectAnimation::StartCurve(engine::Ease ease) {
  StartRoutine(Auto::CurveToGlobal(Host(), MiddlePoint, TargetPosition, CurveDuration, ease));
}

void CollectAnimation::UpdateSortingAfterDownAnimation() {
  if (CollectSpriteRenderer)
    GetSorting(DefinedSorting::Collecting).Above(-YDelay).ApplyTo(CollectSpriteRenderer->Host());
}

void CollectAnimation::MoveCompleted() {
  --CurrentLevel->ToGoalToItemCounts[size_t(engine::Index(GoalType))];
  ICollectStrategy::For(GoalType).MoveCompleted(*this);
}

void CollectAnimation::DoRecycle() {
  if (_particlePlayer) _particlePlayer->HardStop();
  ObjectPool::Current().Recycle(Host());
}

// Resets the piece and releases its holds when it returns to its pool, even if the attempt has ended before
// the piece reached its goal.
void CollectAnimation::OnDisabled() {
  _levelEndBlocker.Release();
  FallBlocker.Release();
  _isPrepared = false;
  TopPanelGoalId = 0;
  XDelay = YDelay = 0;
  GoalImageScale = 1;
  Host().SetScale(1);
  Host().SetRotation({0, 0, 0});
  if (!AnimationTransform) return;
  AnimationTransform->SetActive(true);
  AnimationTransform->SetAngle(0);
}

}  // namespace game
