// The logo that appears when a level has been won.
#pragma once

#include "engine/component.h"
#include "engine/routine.h"

namespace engine {
class Animator;
}

namespace game {

class WinLogoAnimation : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  // Shows the logo until its animation has ended.
  engine::Routine StartWinLogo();
  // Hides the logo. Called after StartWinLogo has been stopped.
  void SkipAnimation();

  engine::Link<engine::Animator> LogoAnimation;
};

}  // namespace game
