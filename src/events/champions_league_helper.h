// The league of the players who have won every level.
#pragma once

#include <string>

namespace game {

enum class ClStatusType { CLOSED, OPEN, CONNECTED, FINISHED };

struct ChampionsLeagueHelper {
  // Whether a league runs, and whether the player is in it.
  static ClStatusType Status() { return ClStatusType::CLOSED; }
  // The player may enter, or has a prize to take.
  static bool CanJoinChampionsLeague() { return false; }
  static bool CanClaimRewards() { return false; }
  // The number of the stage that the player is in, or 0 outside of the league.
  static int CurrentStage() { return 0; }
  // The player takes part in it now, and which league it is.
  static bool IsInChampionsLeague() { return false; }
  static int LeagueId() { return 0; }
  // "Stage 3", in the player's language.
  static std::string StageString() { return {}; }
  // The stage was won with so many stars: the next one.
  static void IncreaseLevelIndex(int stars) {}
  // The moves that the level being played has more than outside of the league.
  static int MoveCount() { return 0; }
};

}  // namespace game
