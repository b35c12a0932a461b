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

// The button's animation clip calls the actions of this component.
class LevelButtonAnimationController : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;

  engine::Link<LevelButton> Button;
  // Sparks for the first crown, and for further ones.
  std::vector<engine::Link<engine::Effect>> CrownParticles;

 private:
  void StartParticles();
  void StartCrownParticles();
};

}  // namespace game
