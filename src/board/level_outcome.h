// The outcome of an attempt at a level, and the listeners that handle it.
#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <utility>
#include <vector>

#include "board/attempt.h"
#include "board/goal.h"

namespace game {

// An attempt and its outcome. Listeners store and report the outcome; dialogs display it.
struct LevelOutcome : Attempt {
  LevelOutcome() = default;
  explicit LevelOutcome(Attempt attempt) : Attempt(std::move(attempt)) {}

  std::string GameId;  // the attempt's Level::GameId, which identifies it in reports

  // The player's progress before the win: the highest level won, and the best result in this level.
  int HighestLevel = 0;
  int OldScore = 0, OldStars = 0;

  int Score = 0;
  int Stars = 0;
  std::array<int, 3> StarScores{};
  int MovesAtStart = 0;  // without bought moves
  int MovesMade = 0;     // up to the win
  int MovesLeft = 0;     // at the win
  int MovesBought = 0;
  int OffersShown = 0;  // number of times that more moves were offered
  int Duration = 0;     // seconds since the first move
  int64_t EndTime = 0;  // local time in seconds
  bool GaveUp = false;
  std::vector<Goal> Goals;

  // Sets the score and the stars that it earns.
  void SetScore(int score);
};

// Steps of an attempt, in the order in which they happen. Each step is handled by its listeners
// (LevelListener). The life that an attempt costs is handled by level_outcome.cpp, not by listeners.
enum class LevelStep {
  // At the start of an attempt, before the board is built. The listeners run in the database transaction that
  // also takes a life.
  TakeCrowns,
  // When the board is ready.
  ConfirmStart,  // in cash mode, the reward server has to confirm the start before the player can begin
  ReportStart,
  // When the attempt is cancelled (CancelAttempt). It then costs nothing, so listeners undo their changes.
  RestoreCrowns,

  // When the last goal has been met. The listeners run in the database transaction that also stores a
  // preliminary record of the win, in case the game is killed before the score is final.
  SavePendingWin,
  // These steps happen when the score of a win is final. They share one database transaction, which also
  // deletes the preliminary record of the win. If the disk is full, they are repeated later. Changes outside
  // the database therefore have to wait for the commit (SqliteDatabase::AfterCommit).
  ResetTries,
  StoreResult,  // test levels skip all steps from here to FillStarChest
  AdvanceStage,
  FillStarChest,
  AddCrown,
  FillTeamChest,
  ReportWin,
  GrantBoosters,
  // These steps happen after the win has been stored.
  SendWin,
  UpdateRanking,
  NotifyWin,

  // These steps happen when the level is lost, once per attempt.
  LoseCrowns,
  ReportLoss,
  // When the player leaves the lost level instead of retrying it.
  NotifyLoss,
};

// Registers a function that is called at one step of each attempt. Can be declared in any source file:
//   const LevelListener storing{LevelStep::StoreResult, [](const LevelOutcome& outcome) { … }};
// If the function throws, its changes are rolled back, and the other listeners still run.
class LevelListener {
 public:
  using Callback = void (*)(const LevelOutcome& outcome);
  LevelListener(LevelStep step, Callback callback);
};

// --- Events of an attempt ---

// Takes a life, and marks the level as being played: if the game crashes, the player gets the life back at
// the next start.
void OnLevelStarted(Attempt& attempt);
void OnLevelReady(const LevelOutcome& outcome);
// Called if the level couldn't start, or if the game has to reload during the attempt. Returns the life and
// the crowns.
void CancelAttempt(Attempt& attempt);
void OnLevelLost(const LevelOutcome& outcome);
void OnLevelExited(const LevelOutcome& outcome);

// Called when the last goal has been met. Gives the life back and stores the win as pending: from now on, the
// level counts as won, even if the game is killed.
void SavePendingWin(LevelOutcome& outcome);
// Called when the score is final. Stores the win and its rewards. If the disk is full, the win stays pending.
void FinishWin(LevelOutcome& outcome);
// Returns whether there is a win whose final score and rewards haven't been stored yet. True during the
// celebration, and afterwards if the game was closed during the celebration or the disk was full.
bool HasPendingWin();
// Finishes the pending win as if the player had skipped the celebration.
void FinishPendingWin();

}  // namespace game
