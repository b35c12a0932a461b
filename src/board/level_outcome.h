// What becomes of an attempt at a level, and who is told of it.
#pragma once

#include <array>
#include <cstdint>
#include <utility>
#include <vector>

#include "board/attempt.h"
#include "board/goal.h"

namespace game {

// An attempt and what has become of it. Dialogs show it; everything that it changes is done by listeners.
struct LevelOutcome : Attempt {
  LevelOutcome() = default;
  explicit LevelOutcome(Attempt attempt) : Attempt(std::move(attempt)) {}

  // The player before the win: the highest level won, and the best result of this one.
  int HighestLevel = 0;
  int OldScore = 0, OldStars = 0;

  // How it went.
  int Score = 0;
  int Stars = 0;
  std::array<int, 3> StarScores{};
  int MovesGiven = 0;  // without those that were bought
  int MovesMade = 0;   // up to the win
  int MovesLeft = 0;   // at the win
  int MovesBought = 0;
  int Offers = 0;       // of more moves that were shown
  int Duration = 0;     // seconds since the first move
  int64_t EndTime = 0;  // in local seconds
  bool GaveUp = false;
  std::vector<Goal> Goals;

  // The score, and the stars that it is worth.
  void SetScore(int score);
};

// What an attempt sets going besides the life that it costs, in the order in which it happens.
enum class LevelStep {
  // Started: each attempt, before its board is built. In one transaction with the life.
  StakeCrowns,
  // Entered: the board stands.
  ReportStart,
  // Refused: the level couldn't begin, and costs nothing.
  ReturnStake,

  // The last goal is met. In one transaction with the kept win.
  KeepWin,
  // Won: the score is final. In one transaction, which also ends the kept win.
  ForgetTries,
  TellAttribution,  // from here to FillStarChest not for test levels
  StoreResult,
  NextStage,
  FillStarChest,
  WinCrown,
  FillTeamChest,
  ReportWin,
  GiveBoosters,
  // The win is stored.
  SendWin,
  UpdateRanking,
  TellWin,

  // Lost: once for each attempt.
  LoseCrowns,
  ReportLoss,
  // The player goes from the lost level to the map.
  TellLoss,
};

// Is told of one step, wherever it is declared:
//   const LevelListener storing{LevelStep::StoreResult, [](const LevelOutcome& outcome) { … }};
// What it stores is taken back when it fails, and the others go on.
class LevelListener {
 public:
  using Call = void (*)(const LevelOutcome& outcome);
  LevelListener(LevelStep step, Call call);
};

// --- An attempt, as the level tells of it ---

// Takes a life and marks the level as being played, in case the game ends in the middle of it. Tells whether
// a life is at stake now.
bool LevelStarted(const Attempt& attempt);
void LevelEntered(const LevelOutcome& outcome);
void LevelRefused(Attempt& attempt);
void LevelLost(const LevelOutcome& outcome);
void LevelLeft(const LevelOutcome& outcome);

// The last goal is met. From now on the level is won, whatever happens to the game; the life comes back.
void KeepWin(LevelOutcome& outcome);
// Stores all that the win brings. What can't be stored, because the disk is full, waits for FinishKeptWin.
void FinishWin(LevelOutcome& outcome);
// Whether a win was kept and never finished: the game ended during the show, or the disk was full.
bool HasKeptWin();
// Finishes it as if the player had skipped the show.
void FinishKeptWin();

}  // namespace game
