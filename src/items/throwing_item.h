// What magic hats and bird houses share: each hit throws something to its goal.
#pragma once

#include "items/sprite_based_item.h"

namespace engine {
class Animator;
class Template;
}  // namespace engine

namespace game {

// It throws as long as the goal is open, and stays in its cell. All pieces of a kind in a level share one
// count.
class ThrowingItem : public SpriteBasedItem {
 public:
  void Describe(engine::Fields& fields) override;
  int GetScore() const override { return 500; }
  // What all of them still have to throw; 0 when no goal wants any.
  int GetLayerCount() const override;
  bool CanExplodeDueToExplodeInNeigbour(MatchType sourceType) const override { return true; }
  bool CanFall() const override { return false; }
  bool StaysForGood() const override { return true; }
  bool CanBeInsideBubble() const override { return false; }
  bool BoosterHammerCanBeUsed() const override { return GetLayerCount() > 0; }
  bool CanCastShadow() const override { return true; }
  bool CanGenerateScoreOnEachTryExplode() const override { return true; }
  bool TryExplode(bool forceSameFrame) override;
  void StartCollect() override;
  int& IncomingFireworksRocketCount() override;

  engine::Link<engine::Animator> CurrentAnimator;

 protected:
  // What it throws, and how.
  virtual ItemType GetThrownType() const = 0;
  virtual void Throw() = 0;
  // The flight in that template, prepared; it can't be seen before it sets off.
  CollectAnimation& PrepareThrow(const engine::Template& flight);
};

}  // namespace game
