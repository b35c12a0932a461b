// Tells the player whether logging in to or out of Facebook has succeeded.
#pragma once

#include "map/map_animation.h"

namespace game {

class FacebookStatusAnimation : public MapAnimation {
 public:
  // Created when the map opens. Resets GeneralEventManager::DidShowInfoPopupAutomatically, so that only
  // dialogs shown during this visit to the map count.
  FacebookStatusAnimation();
  void Process(bool status, bool shouldWaitForNextProcess, Completion onComplete) override;
};

}  // namespace game
