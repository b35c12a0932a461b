// A coin that flies to the player's coin counter.
#pragma once

#include "engine/component.h"
#include "engine/object.h"

namespace engine {
class Animator;
class Sprite;
}  // namespace engine

namespace game {

// A coin that starts to spin and fades in from a dark colour whenever its node is activated.
class CollectCoin : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnEnabled() override;

  engine::Link<engine::Animator> CoinAnimator;
  engine::Link<engine::Sprite> CoinSpriteRenderer;
};

}  // namespace game
