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

// Sits at the bottom of the bottle and moves its bubbles by itself, in steps of the game: they grow, rise and
// fade away.
class SodaParticlePlayer : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnCreated() override;
  void OnFrame() override;

  // All bubbles begin anew, in the light colour of that soda.
  void Shake(MatchType color);

  // One bubble, and how many there are.
  const engine::Template* Reference = nullptr;
  int Count = 0;

 private:
  struct SodaParticle {
    engine::Link<engine::Sprite> Renderer;
    engine::Vec2 Velocity{0, 0};
    float LifeTime = 0;  // seconds until it fades
    float Scale = 0;     // that it grows to
  };
  void Prepare(SodaParticle& bubble, engine::Color color);
  void Move(SodaParticle& bubble);

  std::vector<SodaParticle> _particles;
};

}  // namespace game
