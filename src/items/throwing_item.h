// Base class of magic hats and bird houses, which throw a carrot or a bird to the goal when hit.
#pragma once

#include "items/sprite_based_item.h"

namespace engine {
class Animator;
class Template;
}  // namespace engine

namespace game {

// A piece that throws another piece to the goal each time it is hit, and stays in its cell. It stops throwing
// when the goal is met. All pieces that throw the same type share one count of thrown pieces.
class ThrowingItem : public SpriteBasedItem {
 public:
  void Describe(engine::Fields& fields) override;
  int GetScore() const override { return 500; }
  // Number of pieces that still have to be thrown for the goal; 0 if there is no such goal.
  int GetLayerCount() const override;
  bool CanExplodeDueToExplodeInNeigbour(MatchType sourceType) const override { return true; }
  bool CanFall() const override { return false; }
  bool IsPermanent() const override { return true; }
  bool CanBeInsideBubble() const override { return false; }
  bool BoosterHammerCanBeUsed() const override { return GetLayerCount() > 0; }
  bool CanCastShadow() const override { return true; }
  bool CanGenerateScoreOnEachTryExplode() const override { return true; }
  bool TryExplode(bool forceSameFrame) override;
  void StartCollect() override;
  int& IncomingFireworksRocketCount() override;

  engine::Link<engine::Animator> CurrentAnimator;

 protected:
  virtual ItemType GetThrownType() const = 0;
  virtual void Throw() = 0;
  // Creates the flight of a thrown piece from this template without starting it. The piece is invisible until
  // the flight starts.
  CollectAnimation& PrepareThrow(const engine::Template& flight);
};

}  // namespace game
