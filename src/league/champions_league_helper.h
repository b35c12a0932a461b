// The champions league, for players who have won every level.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/object.h"
#include "engine/per_run.h"
#include "league/rank_rewards.h"
#include "league/ranked_player.h"
#include "wire/champions_league_messages.h"

namespace game {

class CommandList;
using wire::ClStatusType;

// The player's progress in the league. Stored as "stages won:stars".
struct ClLevelInfo {
  int Index = 0;  // number of stages won
  int Stars = 0;  // stars won since the last report to the game server

  // Reads a stored string. Invalid numbers become 0.
  static ClLevelInfo Parse(std::string_view text);
  std::string Text() const;
  bool operator==(const ClLevelInfo&) const = default;
};

// Stores the state of the league as sent by the game server. The player enters the league, plays its stages,
// and claims a prize at the end. The stages are levels of the game with a different number of moves.
class ChampionsLeagueHelper : public engine::Object, public engine::SingleInstance<ChampionsLeagueHelper> {
 public:
  ChampionsLeagueHelper();

  // --- State ---

  // Without an instance, the static functions behave as if there were no league.

  static ClStatusType Status();
  // Whether there is a league and the player has won every level.
  static bool IsAvailable();
  // Whether the player can enter the league: it is open, and they have won every level.
  static bool CanJoinChampionsLeague();
  // Whether the player is in the league: they have entered it and have won every level. Also true if the
  // league has ended, until Reset deletes it.
  static bool IsInChampionsLeague();
  // Whether the player has entered the league. Unlike IsInChampionsLeague, this stays true if new levels are
  // added to the game.
  static bool HasEntered();
  // Whether the player is in the league and it isn't over.
  static bool IsRunning() { return IsInChampionsLeague() && Duration() > 0; }
  // Whether the league is over and the player can claim a prize.
  static bool CanClaimRewards();
  // Whether the player has won every level or has only a few left. If so, the game requests the state of the
  // league from the server when the map opens.
  static bool ShouldCheckChampionsLeague();
  // Whether the league is over, but the player's place should still be shown.
  static bool ShouldShowRankAfterChampionsLeague();
  // Whether the map shows the player's place instead of the level chest.
  static bool ShouldShowRank() { return IsInChampionsLeague() || ShouldShowRankAfterChampionsLeague(); }

  static int LeagueId();
  // Return the player's group and their rank in it, even when the league is over; 0 if there is none.
  static int GroupId();
  static int Rank();
  // Seconds until the league ends.
  static int64_t Duration();
  // The members of the player's group, best first. Empty until the server has sent them in this run.
  static const std::vector<wire::ClMember>& Leaderboard();
  static RankRewards GetRewards();
  // Returns the members of the player's group as rows for a ranking, best first. Each row contains the prize
  // for its place.
  static std::vector<RankedPlayer> Ranking();

  // Returns the number of the next stage to play, starting at 1.
  static int LevelNo();
  // Same as LevelNo, but returns 0 if the player isn't in the league.
  static int CurrentStage();
  // Returns the number of the level that is played in the next stage.
  static int Level();
  // Returns the number of extra moves in the next stage. Negative if the stage has fewer moves than its level
  // usually has.
  static int MoveCount();
  // Returns the name of a stage in the player's language, such as "Stage 3".
  static std::string GetStageStringWithLevel(int stage);
  // Number of stars that haven't been reported to the server yet.
  static int TotalStarCountSinceLevelSync();
  // Whether the player's current stage has been reported to the server.
  static bool IsLevelsSynced();

  // Adds a request for the state of the league to `commands`. If the map is open when the response arrives,
  // it shows what has changed.
  static void AddStatusCommand(CommandList& commands);

  // --- Changes ---

  // Applies the state sent by the server. If there is no league any more, deletes the stored one.
  void UpdateStatusFromBackend(const wire::ClStatusResponseMessage& status);
  // Called when the player has entered the league.
  void JoinChampionsLeague(const std::optional<wire::ClLeaderboard>& leaderboard);
  // Updates only the ranking, and leaves the player's stage unchanged.
  void UpdateLeaderboardFromDialog(const wire::ClLeaderboard& leaderboard);
  // Called when the player has won a stage. Moves on to the next stage.
  void IncreaseLevelIndex(int stars);
  // Called when the player's progress has been reported to the server. `levelNo`: the reported stage.
  // `stars`: the number of stars in the report.
  void LevelSynced(int levelNo, int stars);
  void ResetTotalStarCount() { _state.Progress.Stars = 0; }
  // Claims the prize. `onClaimed` receives true if the prize may be paid out. The player then leaves the
  // league. If the game ends before the response arrives, the prize can be claimed again.
  void ClaimRewards(std::function<void(bool success)> onClaimed);
  // Deletes the league, but keeps the player's place, which is still shown.
  void Reset();

 private:
  struct Stage {
    int Level = 1, MoveCount = 1;
  };
  // Data that is stored between runs.
  struct State {
    ClStatusType Status = ClStatusType::CLOSED;
    int LeagueId = 0, GroupId = 0, Rank = 0;
    int64_t EndTime = 0;
    ClLevelInfo Progress;
    std::vector<Stage> Stages;
  };

  static const State& CurrentState();
  static State Read();
  static std::vector<Stage> ParseStages(std::string_view text);
  static Stage CurrentLevel();
  static bool CheckForInvalidPrizes(const wire::ClStatusResponseMessage& status);
  void Reset(int64_t userId);
  void RewardsClaimed();
  void SetStatus(ClStatusType status);
  void SetStages(std::string_view text);
  void SetProgress(ClLevelInfo progress, bool synced);
  void UpdateLeaderboardFromBackend(const std::optional<wire::ClLeaderboard>& leaderboard,
                                    bool shouldForceLevelIndex);
  void SetLeaderboard(const wire::ClLeaderboard& leaderboard);
  void SetRank(int rank);

  State _state;
  std::vector<wire::ClMember> _leaderboard;
};

}  // namespace game
