// What does the work of platforms' libraries where players try the game out.
#pragma once

#include <optional>
#include <string>

#include "social/friends/facebook_session.h"

namespace game {

// All of them for one run; each takes the place of a phone's library. They begin once the player's data are
// open, before anything has asked for them.
struct StandIns {
  bool Store = false;                   // every purchase succeeds
  bool Adverts = false;                 // there are some, each over after 2 seconds
  std::string Installed;                // as the attribution service tells it: "Non-organic"
  std::optional<FacebookToken> Friend;  // who signs in at Facebook without being asked, and agrees to all

  void Begin() const;
};

}  // namespace game
