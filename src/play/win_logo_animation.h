// The sign that says that the level is won.
#pragma once

#include <functional>

#include "engine/component.h"
#include "engine/routine.h"

namespace engine {
class Animator;
}

namespace game {

class WinLogoAnimation : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  // `onAnimationLoaded` when it begins, `onComplete` at its end.
  void StartWinLogo(std::function<void()> onComplete, std::function<void()> onAnimationLoaded);
  // Ends it without a call.
  void SkipAnimation();

  engine::Link<engine::Animator> LogoAnimation;

 private:
  engine::Routine Show(std::function<void()> onComplete);
};

}  // namespace game
