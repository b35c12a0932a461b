// What the rest of the game learns when the player joins a team or leaves it.
#pragma once

#include "social/team.h"

namespace game {

struct TeamChange {
  // The player is in another team than before: the leaderboards show it.
  static void ShowInLeaderboards(const Team& team);
  // The player has left that team, by his own will or not: leaderboards, events and the game server follow.
  static void Left(const Team& team);
  // The player is in no team any more, and it isn't known when he left: events forget the old one.
  static void Forget();
};

}  // namespace game
