// The celebration at the end of a won level.
#pragma once

#include <functional>

#include "engine/component.h"
#include "engine/routine.h"

namespace engine {
class Animator;
}

namespace game {

class WinCharsAnimation : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void StartWinChars(std::function<void()> onComplete);
  // Ends it without a call.
  void SkipAnimation();

  // The friends who dance, the sign above them, and what flies around them.
  engine::Link<engine::Animator> WinAnimation;
  engine::Link<engine::Node> LevelCompletedTitle, Particles;

 private:
  engine::Routine Show(std::function<void()> onComplete);
  engine::Routine PlayFireworks();
  void HideCharacters();
};

}  // namespace game
