// Tells the player whether logging in to or out of Facebook has succeeded.
#pragma once

#include "map/map_animation.h"

namespace game {

class FacebookStatusAnimation : public MapAnimation {
 public:
  // Resets GeneralEventManager::DidShowInfoPopupAutomatically. Otherwise, an event dialog from an earlier
  // visit to the map would suppress the message about the login or logout.
  FacebookStatusAnimation();
  void Process(bool wasSomethingShown, bool willMoreBeShown, Completion onComplete) override;
};

}  // namespace game
