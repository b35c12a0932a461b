// Whether a level ends or continues when no move is possible, when no moves are left, and while the last
// piece flies to its goal.
#include <gtest/gtest.h>

#include "analytics/statistics_manager.h"
#include "board/cell.h"
#include "board/hint_manager.h"
#include "board/level.h"
#include "board/level_builder.h"
#include "board/tap_listener.h"
#include "items/item.h"
#include "play/win_chars_animation.h"
#include "support/board_fixture.h"
#include "ui/dialog_manager.h"

namespace game {
namespace {

enum class Outcome { Continues, Won, Offer, Lost };

// Waits until the level is won or lost, or the player is offered more moves. A loss and an offer both disable
// the hints, so this function checks the hints.
Outcome WaitForOutcome(BoardFixture& bench) {
  for (int i = 0; i < 300; ++i) {
    bench.Step();
    if (bench.Level().LevelWon()) return Outcome::Won;
    if (HintManager::Instance()->HintBlockers.IsHeld())
      return bench.Level().EgoDialogIndex > 0 ? Outcome::Offer : Outcome::Lost;
  }
  return Outcome::Continues;
}

// Each case taps the lower left corner. No new pieces enter.
TEST(LevelEndTest, IsDecidedWhenTheBoardHasSettled) {
  struct Case {
    const char* Name;
    const char* Board;
    int Moves;
    BoardFixture::Goal Goal;
    Outcome Expected;
  };
  const Case cases[] = {
      {"no moves are left, although there is a pair", "b b\nr r", 1, {"redcubegoal", 9}, Outcome::Offer},
      {"the last move meets the goal while its cubes still fly",
       "b b\nr r",
       1,
       {"redcubegoal", 2},
       Outcome::Won},
      {"a duck leaves by itself after the last move", "d1 y\nr r", 1, {"duckgoal", 1}, Outcome::Won},
      {"no move, no two cubes of one colour, no special item",
       "b y\nr r",
       9,
       {"redcubegoal", 9},
       Outcome::Lost},
      {"two cubes of one colour never touch", "b . b\nr r ba", 9, {"redcubegoal", 9}, Outcome::Lost},
      {"a special item can still be tapped", "BO y\nr r", 9, {"redcubegoal", 9}, Outcome::Continues},
      {"a special item can't be tapped without moves", "BO y\nr r", 1, {"redcubegoal", 9}, Outcome::Offer},
      {"a special item under ivy can't be tapped", "r b RV~\nr g y", 9, {"redcubegoal", 9}, Outcome::Lost},
      {"a giant duck leaves before the level is lost", "+ +\nGD +", 9, {"giantduckgoal", 1}, Outcome::Won},
  };
  for (const Case& test : cases) {
    BoardFixture bench({.Board = test.Board, .Moves = test.Moves, .Goals = {test.Goal}});
    bench.Tap(0, 0);
    EXPECT_EQ(WaitForOutcome(bench), test.Expected) << test.Name << "\n" << bench.Board();
  }
}

TEST(LevelEndTest, IsPostponedByBoughtMoves) {
  BoardFixture bench({.Board = "y y g g b b\nr r b b y y", .Moves = 1});
  for (const auto& [x, offer] : {std::pair{0, 1}, {2, 2}}) {
    while (bench.MovesLeft() > 1) bench.Level().IncreaseMoveCount();
    bench.Tap(x, 0);
    EXPECT_EQ(bench.MovesLeft(), 0);
    bench.Tap(4, 0);
    bench.StepUntilSettled();
    bench.Step(90);  // until the offer has opened
    EXPECT_EQ(bench.MovesLeft(), 0) << "taps must be ignored when no moves are left";
    EXPECT_EQ(bench.Level().EgoDialogIndex, offer);

    if (auto* dialogs = DialogManager::Instance()) dialogs->ClearAll(true);
    bench.Level().ContinueLevelAfterDelay(5, {});
    EXPECT_TRUE(bench.StepUntil([&] { return bench.MovesLeft() == 5; }));
    EXPECT_EQ(bench.ActiveHolds(), "");
  }
}

// The board ignores taps while the last pieces that the goal needs are flying to it. If the goal then
// requires another piece, the level continues.
TEST(LevelEndTest, ClosesTheBoardWhileTheLastPiecesFly) {
  BoardFixture bench({.Board = "b b y\nr r y", .Moves = 5, .Goals = {{"redcubegoal", 2}}});
  bench.Tap(0, 0);
  EXPECT_TRUE(TapListener::Instance()->BlockRequests.IsHeld());
  bench.Level().IncreaseGoal(ItemType::SolidColor2);
  bench.StepUntilSettled();
  EXPECT_FALSE(bench.Level().LevelWon());
  EXPECT_EQ(bench.Goals(), "SolidColor2 1");
  EXPECT_EQ(bench.ActiveHolds(), "");
  bench.Tap(2, 0);
  EXPECT_EQ(bench.MovesLeft(), 3) << "both taps must count";
}

// The win is reported when the celebration ends, whether by itself or because the player skips it.
TEST(LevelEndTest, ReportsAWinOnce) {
  struct Wins : IEventStatistics {
    explicit Wins(std::vector<std::string>& reported) : Reported(reported) {}
    void OnLevelWin(Text, Text level, Text, Text, Text moves, Text, Text, Text, Text) override {
      Reported.push_back("level " + level + ", moves left " + moves);
    }
    std::vector<std::string>& Reported;
  };
  std::vector<std::string> reported;
  StatisticsManager::Register("test", std::make_unique<Wins>(reported));
  BoardFixture bench({.Board = "b b\nr r", .Moves = 3, .Goals = {{"redcubegoal", 2}}});
  bench.Tap(0, 0);
  const engine::Node& lastPart = *LevelBuilder::Instance()->WinCharsAnimation->Particles;
  ASSERT_TRUE(bench.StepUntil([&] { return lastPart.Active(); }));
  EXPECT_TRUE(reported.empty());
  LevelBuilder::Instance()->TapToSkip();
  LevelBuilder::Instance()->TapToSkip();
  bench.Step(60 * 8);  // longer than the rest of the celebration would take
  EXPECT_EQ(reported, std::vector<std::string>{"level 30, moves left 2"});
  StatisticsManager::Clear();
}

// If the only possible move is to combine special items, the game shuffles the cubes around them.
TEST(LevelEndTest, IsAvoidedByShufflingABoardWithoutAPair) {
  BoardFixture bench({.Board = "y r g y\n"
                               "b BO RH b\n"
                               "r y b r",
                      .Moves = 20});
  bench.Step(10);  // until the shuffle has begun
  bench.StepUntilSettled();
  EXPECT_EQ(bench.ItemAt(1, 1)->GetItemType(), ItemType::Bomb);
  EXPECT_EQ(bench.ItemAt(2, 1)->GetItemType(), ItemType::Rocket);
  bench.Step(60);
  EXPECT_EQ(bench.ActiveHolds(), "");
  EXPECT_EQ(bench.MovesLeft(), 20);
  for (const char* cubes : {"y", "r", "b"})
    EXPECT_GE(std::ranges::count(bench.Board(), *cubes), 3) << bench.Board();
  for (int x = 0; x < 4; ++x)
    for (int y = 0; y < 3; ++y)
      EXPECT_EQ(bench.ItemAt(x, y)->Host().WorldPosition(), bench.Cell(x, y).GetFrozenPosition());
}

}  // namespace
}  // namespace game
