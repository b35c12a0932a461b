// The snow in the snow globes that gifts contain.
#pragma once

#include <vector>

#include "engine/component.h"
#include "engine/math.h"

namespace engine {
class Node;
class Template;
}  // namespace engine

namespace game {

// Animates the snow in a snow globe. Attached to the node in the middle of the globe. Flakes are visible only
// inside the globe, and stop moving once they have sunk out of it.
class SnowParticlePlayer : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnFrame() override { Move(); }

  // Creates the flakes, which become visible when the globe is first shaken.
  void CreateFlakes();
  // Makes all flakes whirl up again.
  void Shake();

  // Template of a flake, and the number of flakes.
  const engine::Template* Reference = nullptr;
  int Count = 0;
  // A flake is visible while the square of its distance from the node is at most Radius² - InnerRadius.
  // Despite its name, InnerRadius isn't a length: it is subtracted without being squared.
  float Radius = 0, InnerRadius = 0;

 private:
  struct SnowParticle {
    engine::Link<engine::Node> Content;
    float Velocity = 0;  // upwards
    float Radius = 0;    // greatest sideways movement per game step
    float Time = 0, Increment = 0;
    bool Active = false;
  };
  void Reset(SnowParticle& flake);
  void Move();
  void Move(SnowParticle& flake);
  bool IsInGlobe(engine::Vec2 position) const;

  std::vector<SnowParticle> _particles;
};

}  // namespace game
