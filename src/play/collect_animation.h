// A collected piece that flies to its goal in the top panel.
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

// Flies a collected piece to its goal, and counts it on arrival. Instances are pooled. Used like this:
//   animation.Prepare(level, type, sorting, picture, cell).StartAnimation();
class CollectAnimation : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnDisabled() override;

  // Prepares the flight to the goal. The piece counts as flying from now on. If `picture` is null, the piece
  // is shown as the goal's picture.
  CollectAnimation& Prepare(Level& level, ItemType goalType, Sorting sorting, engine::Picture picture,
                            Cell* cell);
  // Starts the flight in the next frame. How the piece flies depends on its type (ICollectStrategy).
  void StartAnimation();
  // Adds an effect that flies along with the piece.
  void SetParticle(ParticlePlayer& particle);

  // --- For ICollectStrategy ---

  // Draws the piece in front of the board and starts its flight to the goal, on a curve that bends towards
  // MiddlePoint.
  void DownAnimationEnded();
  // Changes the drawing order so that the piece appears in front of the board.
  void UpdateSortingAfterDownAnimation();
  // Starts the curved flight to the goal from the piece's current position, without changing its drawing
  // order.
  void StartCurve(engine::Ease ease);
  // Called when the piece arrives at its goal.
  void MoveCompleted();
  // Returns the piece to its pool.
  void DoRecycle();

  engine::Ref<Level> CurrentLevel;
  ItemType GoalType{};
  engine::Ref<Cell> ReferencedCell;
  engine::Ref<TessaryTopPanel> TopPanel;
  int TopPanelGoalId = 0;
  engine::Vec3 TargetPosition{0, 0, 0}, MiddlePoint{0, 0, 0};
  float CurveDuration = 0;
  float GoalImageScale = 1;
  // Flight order of pieces that are collected for the same goal in the same frame. `XDelay`: distance, in
  // columns, from the pieces that take off first. `YDelay`: height, in rows, above the lowest collected piece
  // in the same column.
  int XDelay = 0, YDelay = 0;

  engine::Link<engine::Sprite> CollectSpriteRenderer;
  // Parts that only some types of pieces have in their templates: an animator, a shadow, a part that rotates.
  engine::Link<engine::Animator> CollectAnimator;
  engine::Link<engine::Node> ShadowSortingGroup, SortingGroup, AnimationTransform;
  // Keeps other pieces from falling into this piece's cell until this piece takes off.
  engine::Hold FallBlocker;

 private:
  void CountAsFlying();
  void AimAtGoal(engine::Picture picture);
  void ShowPicture(engine::Picture picture, Sorting sorting);
  engine::Routine StartLater();
  engine::Ref<ParticlePlayer> _particlePlayer;
  engine::Hold _levelEndBlocker;
  bool _isPrepared = false;
};

}  // namespace game
