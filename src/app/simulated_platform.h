// Simulated versions of a phone's native SDKs, for trying out the game without a phone.
#pragma once

#include <optional>
#include <string>

#include "social/friends/facebook_session.h"

namespace game {

// Selects which native SDKs of a phone are simulated in this run: store, adverts, attribution, Facebook.
// `Apply` has to be called after the player's data has been opened and before any of the SDKs is used.
struct SimulatedPlatform {
  bool Store = false;             // every purchase succeeds
  bool Adverts = false;           // simulated adverts, which end after 2 seconds
  std::string AttributionStatus;  // result of the attribution service, such as "Non-organic"
  std::optional<FacebookToken>
      FacebookUser;  // signs in to Facebook without a dialog and agrees to everything

  void Apply() const;
};

}  // namespace game
