// The league of the players who have won every level.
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

// How far the player has come. Stored as "stages won:stars".
struct ClLevelInfo {
  int Index = 0;  // the stages that are won
  int Stars = 0;  // won since the game server was told last

  // Whatever can't be read is 0.
  static ClLevelInfo Parse(std::string_view text);
  std::string Text() const;
  bool operator==(const ClLevelInfo&) const = default;
};

// Knows the league as the game server told it, and keeps it between runs. A league is open, the player enters
// it and plays its stages, which are levels of the game with other moves, and takes the prize at its end.
class ChampionsLeagueHelper : public engine::Object, public engine::SingleInstance<ChampionsLeagueHelper> {
 public:
  ChampionsLeagueHelper();

  // --- What the game asks. Where nobody plays, there is no league. ---

  static ClStatusType Status();
  // There is a league, and every level is won.
  static bool ConcernsPlayer();
  // Every level is won, and the player may enter; the same, and has entered, also when the league is over;
  // has a prize to take, also when there are new levels by now, and it is known which one.
  static bool CanJoinChampionsLeague();
  static bool IsInChampionsLeague();
  // The same, also on the day of new levels.
  static bool HasEntered();
  // The player is in it, and it isn't over.
  static bool IsRunning() { return IsInChampionsLeague() && Duration() > 0; }
  static bool CanClaimRewards();
  // The player is so near to the last level that the server is to be asked for a league.
  static bool ShouldCheckChampionsLeague();
  // The last league is over, and its place is still worth showing.
  static bool ShouldShowRankAfterChampionsLeague();
  // The map shows the player's place where the level chest stands for others.
  static bool ShouldShowRank() { return IsInChampionsLeague() || ShouldShowRankAfterChampionsLeague(); }

  static int LeagueId();
  // The player's group and place in it, also after the league; 0 when there is none.
  static int GroupId();
  static int Rank();
  // Seconds until the league ends.
  static int64_t Duration();
  // The players of the group, the best one first. Empty until the server has told them in this run.
  static const std::vector<wire::ClMember>& Leaderboard();
  static RankRewards GetRewards();
  // The same players with the prizes of their places, to be shown.
  static std::vector<RankedPlayer> Ranking();

  // The number of the stage that is played next, from 1; and the same, or 0 outside of the league.
  static int LevelNo();
  static int CurrentStage();
  // The level of the game that the stage is, and how many moves it has more than outside of the league.
  static int Level();
  static int MoveCount();
  // "Stage 3", in the player's language.
  static std::string GetStageStringWithLevel(int stage);
  // What the server wasn't told yet.
  static int TotalStarCountSinceLevelSync();
  static bool IsLevelsSynced();

  // Adds the question how the league stands to a list that is to be sent. If the map is open when the answer
  // comes, it shows what is new.
  static void CheckStatus(CommandList& commands);

  // --- What changes it ---

  // The server has told how things stand. Without a league, this one is forgotten.
  void UpdateStatusFromBackend(const wire::ClStatusResponseMessage& status);
  // The player has entered the open league.
  void JoinChampionsLeague(const std::optional<wire::ClLeaderboard>& leaderboard);
  // The same list, asked for only to be shown: the player's stage stays.
  void UpdateLeaderboardFromDialog(const wire::ClLeaderboard& leaderboard);
  // The stage was won with so many stars: the next one.
  void IncreaseLevelIndex(int stars);
  // The server was told of that stage and of so many stars.
  void LevelSynced(int levelNo, int stars);
  void ResetTotalStarCount() { _now.Progress.Stars = 0; }
  // Asks the server for the prize and tells whether it may be paid out. Who was paid leaves the league. When
  // the game ends before the answer, the prize can be asked for again, also if the server calls it taken.
  void ClaimRewards(std::function<void(bool success)> onClaimed);
  // Forgets the league; the place stays for the player's eyes.
  void Reset();

 private:
  struct Stage {
    int Level = 1, MoveCount = 1;
  };
  // What is stored.
  struct State {
    ClStatusType Status = ClStatusType::CLOSED;
    int LeagueId = 0, GroupId = 0, Rank = 0;
    int64_t EndTime = 0;
    ClLevelInfo Progress;
    std::vector<Stage> Stages;
  };

  static const State& Now();
  static State Read();
  static std::vector<Stage> ParseStages(std::string_view text);
  static Stage CurrentLevel();
  static bool HasNoPrize(const wire::ClStatusResponseMessage& status);
  void Reset(int64_t userId);
  void RewardsClaimed();
  void SetStatus(ClStatusType status);
  void SetStages(std::string_view text);
  void SetProgress(ClLevelInfo progress, bool synced);
  void UpdateLeaderboardFromBackend(const std::optional<wire::ClLeaderboard>& leaderboard,
                                    bool shouldForceLevelIndex);
  void SortLeaderboard(const wire::ClLeaderboard& leaderboard);
  void SetRank(int rank);

  State _now;
  std::vector<wire::ClMember> _leaderboard;
};

}  // namespace game
