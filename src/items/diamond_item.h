// The diamond in its case.
#pragma once

#include "items/item_abilities.h"
#include "items/sprite_based_item.h"

namespace engine {
class Animator;
}

namespace game {

// Its doors open and close at the end of each turn. It can be taken while they are open; boosters take it
// always.
class DiamondItem : public SpriteBasedItem, public IExplodeAware {
 public:
  void Describe(engine::Fields& fields) override;
  void Configure(const ItemDescription& description) override;
  void OnItemCreated(Level& level) override;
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
  void UpdateView() override { Show(1); }

  engine::Link<engine::Animator> CurrentAnimator;

 private:
  // Its doors, from a fraction of their way on.
  void Show(float from);

  bool _canBeExploded = false;  // open
};

}  // namespace game
