// What rockets, bombs, disco balls and the combos share.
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

// A piece that hits other cells. A hit or a tap sets it off: it leaves its cell at once, but stays in sight
// and works on until its explosion is over.
//
// Its looks are states of its clips: "Appear" when a group has made it, "Explode" when it is set off.
class SpecialItem : public SpriteBasedItem {
 public:
  // --- Each kind's own ---

  // Its explosion, over as many frames as it needs. The first step runs while the piece still stands in its
  // cell; after that it stands in none. Meanwhile the board counts a special item in action and a moving
  // piece. The piece doesn't remove itself here, but in AfterExplosion.
  virtual engine::Routine ExplodeCells() = 0;
  // The explosion is over and the turn goes on: removes the piece, at once or after it has faded.
  virtual void AfterExplosion() { RemoveSelf(); }
  // Whether all falls wait while it explodes by itself, and whether its own cell stays closed to falls.
  virtual bool ShouldBlockFalls() const { return true; }
  virtual bool ShouldRejectFallInside() const { return true; }
  // Right before it explodes by itself.
  virtual void OnExplodeSelf() {}
  // A group has made it: how it appears, and what it does while it rests.
  virtual void PlaySpecialItemCreationAnimation();
  virtual void StartAnimations() {}

  // --- Hits ---

  // One hit on a cell. A disco ball hands in the cell's own group, so that the neighbours react. True when
  // something gave way; its points then belong to this piece.
  bool ExplodeBySpecialItem(Cell* cell, MatchGroup* group = nullptr);
  // The points of a piece that was hit: none for special items, which score by themselves.
  static int GetScoreForSpecialItem(const Item* item, const Cell& cell);

  // --- Combos and explosions without a tap ---

  // Shows or ends the glow of special items that would merge.
  void DisplayComboHint(bool canGenerateCombo);
  // Flies into the cell of a combo and leaves the board there.
  engine::Tween MoveToComboItem(Cell& target);
  // Explodes as soon as the flight has ended (an ended one: at once), and ends when the explosion is over.
  // The board takes no taps meanwhile. A piece under a cover is not set off.
  engine::Routine StartAutoExplode(engine::Tween blocker);

  // It neither joins groups nor combos: it is about to explode.
  bool CanNotJoinToCombo = false;
  // It leaves the board without its explosion.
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
  // One hit whose points go to ScoreGained.
  void Hit(Cell* cell, MatchGroup* group = nullptr);
  // What the explosion has earned: the piece's own score, and what it has hit so far. The kind raises it
  // once, after its last hit.
  int ScoreGained = 0;
  // For AfterExplosion, when something is still to be seen.
  engine::Routine RemoveLater(float seconds);

 private:
  engine::Routine Explode();

  engine::Ref<Cell> _lastCell;  // where its hits come from, also after it has left the cell
  engine::RoutineHandle _explosion;
  engine::Ref<ParticlePlayer> _currentComboHintParticle;
  MoveToSpecialItemAnimation _currentMoveToSpecialItemAnimation;
};

}  // namespace game
