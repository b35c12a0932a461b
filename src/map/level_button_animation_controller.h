// What happens while the level button turns to the next level.
#pragma once

#include <vector>

#include "engine/component.h"
#include "engine/object.h"

namespace engine {
class Effect;
}

namespace game {

class LevelButton;

// Its actions are called by the clip of the button.
class LevelButtonAnimationController : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;

  engine::Link<LevelButton> Button;
  // For the first crown, and for the next ones.
  std::vector<engine::Link<engine::Effect>> CrownParticles;

 private:
  void StartParticles();
  void StartCrownParticles();
};

}  // namespace game
