// Asks for the player's consent to the use of data.
#pragma once

#include "engine/per_run.h"
#include "map/map_animation.h"

namespace game {

class ConsentPopupAnimation : public MapAnimation {
 public:
  void Process(bool status, bool shouldWaitForNextProcess, Completion onComplete) override;

  // It did; FacebookStatusAnimation keeps quiet once.
  static inline engine::PerRun<bool> DidShowConsent{false};
};

}  // namespace game
