// Base class of rockets, bombs, disco balls and combos.
#pragma once

#include "engine/routine.h"
#include "items/sprite_based_item.h"
#include "play/move_to_special_item_animation.h"

namespace engine {
class Animator;
}

namespace game {

class MatchGroup;
class ParticlePlayer;

// A piece that hits other cells when it is triggered by a tap or a hit. It then leaves its cell, but stays
// visible and active until its explosion is over.
//
// Its animator needs the states "Appear" (cubes are merging into the piece) and "Explode" (it was triggered).
class SpecialItem : public SpriteBasedItem {
 public:
  // --- For subclasses ---

  // Runs the explosion, which can take many frames. The piece is still in its cell until the first co_await;
  // after that, it has no cell. While this routine runs, the turn doesn't end and the board counts as moving.
  // Don't remove the piece here; AfterExplosion does that.
  virtual engine::Routine ExplodeCells() = 0;
  // Called when the explosion is over. Removes the piece, either immediately or after it has faded.
  virtual void AfterExplosion() { RemoveSelf(); }
  // ShouldBlockFalls: whether StartAutoExplode blocks all falls. ShouldRejectFallInside: whether other pieces
  // are kept out of this piece's own cell during the explosion.
  virtual bool ShouldBlockFalls() const { return true; }
  virtual bool ShouldRejectFallInside() const { return true; }
  // Called right before the explosion in StartAutoExplode.
  virtual void OnExplodeSelf() {}
  // Called when a group of cubes creates this piece, while the cubes are still flying into it.
  virtual void PlaySpecialItemCreationAnimation();

  // --- Hits ---

  // Hits a cell once, and returns whether a piece was destroyed. Doesn't add the points for that piece; Hit
  // does. `group`: if it isn't null, the pieces next to the cell are hit, too. Only disco balls pass a group.
  bool ExplodeBySpecialItem(Cell* cell, MatchGroup* group = nullptr);
  // Returns the points that a special item earns by destroying `item`. If `item` is itself a special item,
  // returns 0, because it adds its own points.
  static int GetScoreForSpecialItem(const Item* item, const Cell& cell);

  // --- Combos and automatic explosions ---

  // Starts or ends the glow of special items that can merge into a combo.
  void DisplayComboHint(bool canGenerateCombo);
  // Moves the piece into the cell of a combo, then removes it from the board.
  engine::Tween MoveToComboItem(Cell& target);
  // Explodes the piece when `blocker` has ended, or immediately if `blocker` is empty. The routine ends when
  // the explosion is over. Until then, taps are blocked. A covered piece doesn't explode.
  engine::Routine StartAutoExplode(engine::Tween blocker);

  // Whether the piece is about to explode. Hints then don't show it as part of a combo.
  bool CanNotJoinToCombo = false;
  // Whether the next hit removes the piece without setting off its explosion.
  bool SpecialItemCanOnlyExplodeSelf = false;

  void Describe(engine::Fields& fields) override;
  void AfterPoolInit() override;
  void SetCurrentCell(Cell* cell) override;
  void OnCellChanged() override;
  bool IsSpecialItem() const override { return true; }
  bool CanRaiseScore() const override { return false; }
  FireworksPriority GetFireworksPriority() override { return FireworksPriority::NA; }
  bool TryExplode(bool forceSameFrame) override;
  void StartExplode() override;
  void OnBeforeRemove() override;
  void OnSubItemCreated() override;
  void ChangeSorting(Sorting sorting) override;
  void BringToFront() override;
  void SendToBack() override;

  engine::Link<engine::Animator> CurrentAnimator;

 protected:
  // Hits a cell once and adds the points to ScoreGained.
  void Hit(Cell* cell, MatchGroup* group = nullptr);
  // Points that the explosion has earned so far. Set to the piece's own score before ExplodeCells. Each
  // subclass adds them to the player's score once, after its last hit.
  int ScoreGained = 0;
  // Removes the piece after a delay. Used in AfterExplosion if parts of the piece are still visible, such as
  // the heads of a rocket.
  engine::Routine RemoveLater(float seconds);

 private:
  engine::Routine Explode();

  engine::Ref<Cell> _lastCell;  // cell from which the hits come, even after the piece has left it
  engine::RoutineHandle _explosion;
  engine::Ref<ParticlePlayer> _currentComboHintParticle;
  MoveToSpecialItemAnimation _currentMoveToSpecialItemAnimation;
};

}  // namespace game
