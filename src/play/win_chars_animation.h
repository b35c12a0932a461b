// The celebration at the end of a won level.
#pragma once

#include <functional>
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
  // With as many stars on the sign as were won. Calls when the sign has gone.
  void StartWinChars(int stars, std::function<void()> onComplete);
  // Ends it without a call.
  void SkipAnimation();

  // The friends who dance, the sign above them, and what flies around them.
  engine::Link<engine::Animator> WinAnimation;
  engine::Link<engine::Node> LevelCompletedTitle, Particles;
  // On the sign: left, middle and right, and the crown for all three.
  std::vector<engine::Link<engine::Node>> Stars;
  engine::Link<engine::Node> Crown;

 private:
  void ShowStars(int count);
  engine::Routine Show(std::function<void()> onComplete);
  engine::Routine PlayFireworks();
  void HideCharacters();
};

}  // namespace game
