// A coin that flies to the player's others.
#pragma once

#include "engine/component.h"
#include "engine/object.h"

namespace engine {
class Animator;
class Sprite;
}  // namespace engine

namespace game {

// Turns about itself from the moment when it is switched on, and comes out of the dark.
class CollectCoin : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnEnabled() override;

  engine::Link<engine::Animator> CoinAnimator;
  engine::Link<engine::Sprite> CoinSpriteRenderer;
};

}  // namespace game
