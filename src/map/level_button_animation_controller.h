// Effects for the moment when the level button changes to the next level.
#pragma once

#include <vector>

#include "engine/component.h"
#include "engine/object.h"

namespace engine {
class Effect;
}

namespace game {

class LevelButton;

// Provides the actions that the button's animation clip calls.
class LevelButtonAnimationController : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;

  engine::Link<LevelButton> Button;
  // Sparks for the first crown (index 0), and for the second and third (index 1).
  std::vector<engine::Link<engine::Effect>> CrownParticles;

 private:
  void StartParticles();
  void StartCrownParticles();
};

}  // namespace game
