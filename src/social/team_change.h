// Tells the rest of the game when the player joins or leaves a team.
#pragma once

#include "social/join_reason.h"
#include "social/team.h"

namespace game {

struct TeamChange {
  // Called when the player has joined this team, or has rejoined it after a login. Updates the leaderboards,
  // the game server and the events, and stores the team. Call this after updating the session.
  static void OnJoined(const Team& team, JoinReason reason);
  // Called when the player has left this team or was kicked out. Updates the same data as OnJoined. Call this
  // after removing the team from the session.
  static void OnLeft(const Team& team, bool kicked);
  // Called when the server says that the player is in no team. If a team is still stored, the player has left
  // it or was kicked out while the game was offline.
  static void OnLeftWhileOffline();
};

}  // namespace game
