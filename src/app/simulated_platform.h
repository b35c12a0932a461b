// Simulated versions of a phone's libraries, for trying out the game without a phone.
#pragma once

#include <optional>
#include <string>

#include "social/friends/facebook_session.h"

namespace game {

// Selects which of a phone's libraries are simulated in this run. `Apply` has to be called after the player's
// data was opened and before any of the libraries is used.
struct SimulatedPlatform {
  bool Store = false;             // every purchase succeeds
  bool Adverts = false;           // simulated adverts, which end after 2 seconds
  std::string AttributionStatus;  // result of the attribution service, such as "Non-organic"
  std::optional<FacebookToken>
      FacebookUser;  // signs in to Facebook without a dialog and agrees to everything

  void Apply() const;
};

}  // namespace game
