// A collected piece on its way to its goal in the top panel.
#pragma once

#include "board/sorting.h"
#include "engine/component.h"
#include "engine/ease.h"
#include "engine/hold.h"
#include "engine/math.h"
#include "engine/routine.h"

namespace engine {
class Animator;
class Picture;
class Sprite;
}  // namespace engine

namespace game {

enum class ItemType;
class Cell;
class Level;
class ParticlePlayer;
class TessaryTopPanel;

// The goal counts down when it arrives. Comes from a pool, and is used in this order:
//   animation.Prepare(level, type, sorting, picture, cell).StartAnimation();
class CollectAnimation : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnDisabled() override;

  // Counts the piece as on its way and takes aim. Without a picture it shows that of the goal.
  CollectAnimation& Prepare(Level& level, ItemType goalType, Sorting sorting, engine::Picture picture,
                            Cell* cell);
  // Sets off in the next frame, in the way of its kind (ICollectStrategy).
  void StartAnimation();
  // An effect that flies along.
  void SetParticle(ParticlePlayer& particle);

  // --- For the ways of flying ---

  // From here on it is drawn over everything, on a curve through MiddlePoint to the goal.
  void DownAnimationEnded();
  void UpdateSortingAfterDownAnimation();
  // The curve alone, from where the piece is now.
  void StartCurve(engine::Ease ease);
  // It has arrived; then it goes back to its pool.
  void MoveCompleted();
  void DoRecycle();

  engine::Ref<Level> CurrentLevel;
  ItemType GoalType{};
  engine::Ref<Cell> ReferencedCell;
  engine::Ref<TessaryTopPanel> TopPanel;
  int TopPanelGoalId = 0;
  engine::Vec3 TargetPosition{0, 0, 0}, MiddlePoint{0, 0, 0};
  float CurveDuration = 0;
  float GoalImageScale = 1;
  // Its place among the pieces that were collected in the same frame, in cells: columns from the side of the
  // goal, rows from below.
  int XDelay = 0, YDelay = 0;

  engine::Link<engine::Sprite> CollectSpriteRenderer;
  // What some kinds have in their own templates: moving parts, a shadow, a part that turns.
  engine::Link<engine::Animator> CollectAnimator;
  engine::Link<engine::Node> ShadowSortingGroup, SortingGroup, AnimationTransform;
  // The cell that the piece left stays closed to falls until it has taken off.
  engine::Hold FallRefusal;

 private:
  void TakeAim(engine::Picture picture);
  engine::Routine StartLater();
  engine::Ref<ParticlePlayer> _particlePlayer;
  engine::Hold _statAnimation;
  bool _isPrepared = false;
};

}  // namespace game
