// What the rest of the game learns when the player joins a team or leaves it.
#pragma once

#include <cstdint>
#include <map>

#include "social/team.h"

namespace game {

class SocialSession;

struct TeamChange {
  // The player is in that team, for the first time or still: leaderboards, the game server and the events
  // follow, and it is stored.
  static void Joined(const Team& team);
  // The player has left that team, by his own will or not.
  static void Left(const Team& team, bool kicked);
  // The player is in no team, whatever is stored: he was removed while he was away.
  static void LostWhileAway();

  // Asks the game server how far these members have come in the champions league. The list of members
  // follows.
  static void AskForScores(SocialSession& session, const std::map<int64_t, SocialUser>& members);
};

}  // namespace game
