// A diamond in a case with doors.
#pragma once

#include "items/item_abilities.h"
#include "items/sprite_based_item.h"

namespace engine {
class Animator;
}

namespace game {

// A diamond in a case, whose doors open or close at the end of each turn. Groups of cubes and special items
// can remove the diamond only while the doors are open; boosters and blasters always can.
class DiamondItem : public SpriteBasedItem, public IExplodeAware {
 public:
  void Describe(engine::Fields& fields) override;
  void Configure(const ItemDescription& description) override;
  void ExplosionOccured(int movesLeft) override;

  ItemType GetItemType() const override { return ItemType::Diamond; }
  int GetScore() const override { return 500; }
  int GetLayerCount() const override { return _canBeExploded ? 1 : -1; }
  bool CanExplodeDueToExplodeInNeigbour(MatchType sourceType) const override { return true; }
  bool CanShadowDrop() const override { return true; }
  bool TryExplode(bool forceSameFrame) override;
  void ExplodeByBlasterItem() override;
  bool CanBeCollectedWithAnimation() const override { return true; }
  void PlayExplodeAudio() override { PlayAudio(1); }
  void PlayOnExplodeStartedAnimation() override { PlayParticle(0); }
  void ChangeSorting(Sorting sorting) override;
  void UpdateView() override { PlayDoorAnimation(1); }

  engine::Link<engine::Animator> CurrentAnimator;

 private:
  // Plays the door animation, starting at this fraction of its length.
  void PlayDoorAnimation(float startFraction);

  bool _canBeExploded = false;  // the doors are open
};

}  // namespace game
