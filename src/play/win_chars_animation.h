// The celebration after a win, with the stars that the player has earned.
#pragma once

#include <vector>

#include "engine/component.h"
#include "engine/routine.h"

namespace engine {
class Animator;
}

namespace game {

class WinCharsAnimation : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  // Shows the celebration until the sign, with the given number of stars on it, has disappeared.
  engine::Routine StartWinChars(int stars);
  // Hides everything. Called after StartWinChars has been stopped.
  void SkipAnimation();

  // The dancing friends, the sign above them, and the effects around them.
  engine::Link<engine::Animator> WinAnimation;
  engine::Link<engine::Node> LevelCompletedTitle, Particles;
  // Stars on the sign, from left to right. The crown appears if the player has earned all three.
  std::vector<engine::Link<engine::Node>> Stars;
  engine::Link<engine::Node> Crown;

 private:
  void ShowStars(int count);
  engine::Routine PlayFireworks();
  void HideCharacters();
};

}  // namespace game
