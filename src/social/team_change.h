// What the rest of the game learns when the player joins a team or leaves it.
#pragma once

#include <cstdint>
#include <map>

#include "social/join_reason.h"
#include "social/team.h"

namespace game {

class SocialSession;

struct TeamChange {
  // The player is in that team, for the first time or still: leaderboards, the game server and the events
  // follow, and it is stored. The session knows the team already.
  static void Joined(const Team& team, JoinReason reason);
  // The player has left that team, by choice or not. The session knows it no more.
  static void Left(const Team& team, bool kicked);
  // The player is in no team, whatever is stored: one was lost while the game was away.
  static void LostWhileAway();

  // Asks the game server how far these members have come in the champions league. The list of members
  // follows.
  static void AskForScores(SocialSession& session, const std::map<int64_t, SocialUser>& members);
};

}  // namespace game
