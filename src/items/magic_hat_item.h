// The magic hat with a rabbit in it.
#pragma once

#include "engine/routine.h"
#include "items/sprite_based_item.h"

namespace engine {
class Animator;
}

namespace game {

// Each hit throws a carrot to its goal, as long as that is open. The hat itself stays for good. All hats of a
// level share one count of carrots.
class MagicHatItem : public SpriteBasedItem {
 public:
  void Describe(engine::Fields& fields) override;
  ItemType GetItemType() const override { return ItemType::MagicHat; }
  int GetScore() const override { return 500; }
  // The carrots that all hats still have to throw; 0 when no goal wants any.
  int GetLayerCount() const override;
  bool CanExplodeDueToExplodeInNeigbour(MatchType sourceType) const override { return true; }
  bool CanFall() const override { return false; }
  bool CanBeTapped() const override { return false; }
  bool CanBeInsideBubble() const override { return false; }
  bool CanCastShadow() const override { return true; }
  bool CanGenerateScoreOnEachTryExplode() const override { return true; }
  bool TryExplode(bool forceSameFrame) override;
  void StartCollect() override;
  void OnCellChanged() override;
  void ChangeSorting(Sorting sorting) override;
  int& IncomingFireworksRocketCount() override;

  engine::Link<engine::Animator> CurrentAnimator;

 private:
  engine::Routine ThrowCarrot();
  // The hat in the next cell, or none.
  MagicHatItem* NextHat(Direction side) const;
};

}  // namespace game
