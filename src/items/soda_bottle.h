// One bottle of a soda stand.
#pragma once

#include "engine/component.h"
#include "levels/match_type.h"

namespace engine {
class Animator;
class Sprite;
}  // namespace engine

namespace game {

class SodaParticlePlayer;

// A bottle of soda. To shake, it plays one of the clips "SodaBottleShakeAnimation1" to
// "SodaBottleShakeAnimation5" at random.
class SodaBottle : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnCreated() override { Paint(Color); }

  void Paint(MatchType color);
  // Makes the bottle shake and fizz after another one was removed.
  void PlayShakeAnimation();

  MatchType Color = MatchType::Red;
  engine::Link<engine::Animator> CurrentAnimator;
  engine::Link<engine::Sprite> BottleSpriteRenderer, CapSpriteRenderer, TopSpriteRenderer;
  engine::Link<SodaParticlePlayer> CurrentSodaParticlePlayer;
};

}  // namespace game
