// The logo that appears when a level has been won.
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
  // `onAnimationLoaded`: called at the start. `onComplete`: called at the end.
  void StartWinLogo(std::function<void()> onComplete, std::function<void()> onAnimationLoaded);
  // Ends the animation without calling `onComplete`.
  void SkipAnimation();

  engine::Link<engine::Animator> LogoAnimation;

 private:
  engine::Routine Show(std::function<void()> onComplete);
};

}  // namespace game
