// One of the three stars on the score bar.
#pragma once

#include "engine/component.h"

namespace engine {
class Effect;
class Sprite;
}  // namespace engine

namespace game {

// Lights up when the score reaches the number of points for this star.
class ScoreBarStar : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  // Switches the star off, for a new attempt.
  void ResetStar();
  // Lights the star. `currentStarIndex`: 0 for the first star; determines the sound.
  void PlayWinAnimation(int currentStarIndex);

  engine::Link<engine::Sprite> WinStar;
  engine::Link<engine::Effect> Particle;
};

}  // namespace game
