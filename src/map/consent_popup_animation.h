// Asks for the player's consent to the use of their data.
#pragma once

#include "engine/per_run.h"
#include "map/map_animation.h"

namespace game {

class ConsentPopupAnimation : public MapAnimation {
 public:
  void Process(bool wasSomethingShown, bool willMoreBeShown, Completion onComplete) override;

  // Whether the map has asked the player for consent. If so, FacebookStatusAnimation skips its dialog once.
  static inline engine::PerRun<bool> DidShowConsent{false};
};

}  // namespace game
