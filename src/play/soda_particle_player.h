// The bubbles in a soda bottle.
#pragma once

#include <vector>

#include "engine/component.h"
#include "engine/math.h"
#include "levels/match_type.h"

namespace engine {
class Sprite;
class Template;
}  // namespace engine

namespace game {

// Animates the bubbles in a soda bottle, which grow, rise and fade away. Attached to a node at the bottom of
// the bottle.
class SodaParticlePlayer : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnCreated() override;
  void OnFrame() override;

  // Restarts all bubbles, in a light shade of the soda's colour.
  void Shake(MatchType color);

  // Template of a bubble, and the number of bubbles.
  const engine::Template* Reference = nullptr;
  int Count = 0;

 private:
  struct SodaParticle {
    engine::Link<engine::Sprite> Renderer;
    engine::Vec2 Velocity{0, 0};
    float LifeTime = 0;  // seconds until the bubble fades
    float Scale = 0;     // size to which the bubble grows
  };
  void Prepare(SodaParticle& bubble, engine::Color color);
  void Move(SodaParticle& bubble);

  std::vector<SodaParticle> _particles;
};

}  // namespace game
