// The snow in a globe.
#pragma once

#include <vector>

#include "engine/component.h"
#include "engine/math.h"

namespace engine {
class Node;
class Template;
}  // namespace engine

namespace game {

// Sits in the middle of the globe and moves its flakes by itself, in steps of the game. They are seen only
// inside the globe, and lie still once they have sunk out of it.
class SnowParticlePlayer : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnFrame() override { Move(); }

  // Makes the flakes. They are seen once they were shaken.
  void Fill();
  // All flakes whirl up again.
  void Shake();

  // One flake, and how many there are.
  const engine::Template* Reference = nullptr;
  int Count = 0;
  // They are seen where the square of their distance is at most Radius² - InnerRadius.
  float Radius = 0, InnerRadius = 0;

 private:
  struct SnowParticle {
    engine::Link<engine::Node> Content;
    float Velocity = 0;  // upwards
    float Radius = 0;    // how far it sways to the sides
    float Time = 0, Increment = 0;
    bool Active = false;
  };
  void Reset(SnowParticle& flake);
  void Move();
  void Move(SnowParticle& flake);

  std::vector<SnowParticle> _particles;
};

}  // namespace game
