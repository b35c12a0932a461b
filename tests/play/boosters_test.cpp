// Boosters on the board: what they hit, what they cost, and that nothing stays blocked afterwards.
#include <gtest/gtest.h>

#include "analytics/statistics_manager.h"
#include "board/booster_tap_listener.h"
#include "board/cell.h"
#include "board/fall_manager.h"
#include "board/level.h"
#include "board/level_builder.h"
#include "board/tap_listener.h"
#include "board/tessary_grid.h"
#include "data/inventory_item_type.h"
#include "engine/camera.h"
#include "play/booster_manager.h"
#include "shell/camera_helper.h"
#include "support/board_fixture.h"
#include "support/expect_failures.h"
#include "support/recording_sound.h"
#include "ui/audio_manager.h"

namespace game {
namespace {

using enum InventoryItemType;
using State = BoosterManager::BoosterState;

struct BoosterFixture : BoardFixture {
  explicit BoosterFixture(const char* board, std::vector<Goal> goals = {{"duckgoal", 100}})
      : BoardFixture({.Board = board, .Goals = std::move(goals)}) {
    for (const InventoryItemType type : {Hammer, Anvil, BoxingGlove, Dice})
      Data().Inventory.SetItemAmount(type, 2, false, false);
    Step();
  }
  BoosterManager& Boosters() { return *BoosterManager::Instance(); }
  int CountOwned(InventoryItemType type) { return Data().Inventory.GetItemAmount(type); }
  // Steps until the selected booster has been used and the board has settled.
  void WaitUntilUsed() {
    EXPECT_TRUE(StepUntil([this] { return Boosters().CurrentState() == State::InGamePlay; }));
    StepUntilSettled();
  }
};

// Counts how often the use of a booster is reported.
struct UseReports {
  UseReports() { StatisticsManager::Register("test", std::make_unique<Receiver>(Count)); }
  ~UseReports() { StatisticsManager::Clear(); }
  int Count = 0;

 private:
  struct Receiver : IEventStatistics {
    explicit Receiver(int& count) : Reports(count) {}
    void OnUseTool(Text, Text, Text, Text) override { ++Reports; }
    int& Reports;
  };
};

TEST(BoostersTest, HitWhatTheyReachAndCostATurnButNoMove) {
  const struct {
    const char* Name;
    InventoryItemType Booster;
    int X, Y;
    const char* Board;
    const char* Left;
  } cases[] = {
      {"the hammer takes one piece", Hammer, 1, 1,
       "y r b\n"
       "b r y\n"
       "y b b",
       "y - b\n"
       "b r y\n"
       "y b b"},
      {"the anvil takes a column but leaves a duck", Anvil, 1, 1,
       "y b r\n"
       "y d1 y\n"
       "y c2 b\n"
       "r r y",
       "y - r\n"
       "y Duck y\n"
       "y Crate b\n"
       "r - y"},
      {"the boxing glove takes a row", BoxingGlove, 2, 1,
       "y b r r\n"
       "b c1 y r\n"
       "y b b y",
       "- - - -\n"
       "y b r r\n"
       "y b b y"},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.Name);
    BoosterFixture bench(c.Board);
    const int turn = bench.Level().TurnNo(), moves = bench.MovesLeft();
    bench.Boosters().ItemClicked(c.Booster);
    EXPECT_NE(bench.Boosters().CurrentState(), State::InGamePlay);
    bench.Tap(c.X, c.Y);
    EXPECT_EQ(bench.Boosters().CurrentState(), State::Busy);
    bench.Boosters().ItemClicked(c.Booster);  // must be ignored while a booster is active
    bench.WaitUntilUsed();
    EXPECT_EQ(bench.Board(), c.Left);
    EXPECT_EQ(bench.MovesLeft(), moves);
    EXPECT_EQ(bench.Level().TurnNo(), turn + 1);
    EXPECT_EQ(bench.CountOwned(c.Booster), 1);
    EXPECT_EQ(bench.ActiveHolds(), "");
    EXPECT_TRUE(TapListener::Instance()->Host().Active());
  }
}

TEST(BoostersTest, PlayTheAnvilsClankWhenItLands) {
  for (const engine::PixelSize screen : {engine::PixelSize{1080, 1920}, {1080, 2400}, {768, 1024}}) {
    SCOPED_TRACE(screen.Height);
    support::RecordingSound sound;
    engine::Camera::SetWindowSize(screen);
    BoosterFixture bench("y b r\ny r b\nb y r");
    engine::Node::Make("AudioManager").Add<AudioManager>();
    bench.Boosters().ItemClicked(Anvil);
    bench.Tap(1, 1);
    bench.Step(2);
    const engine::Node& anvil = *bench.Boosters().Boosters->Find("Anvil/Anvil");
    const auto frame = [] { return engine::Loop::Instance()->FrameNumber(); };
    uint64_t clankFrame = 0;
    ASSERT_TRUE(bench.StepUntil([&] {
      if (sound.Log().find("booster_anvil") != std::string::npos) clankFrame = frame();
      return !anvil.Active();
    }));
    constexpr float secondsOnTheBoard = 0.95f;  // from the anvil's landing until it disappears
    EXPECT_NEAR(float(frame() - clankFrame) / 60, secondsOnTheBoard, 0.04f);
  }
  engine::Camera::SetWindowSize({1080, 1920});
}

TEST(BoostersTest, SpendOneDieToShuffleTheBoard) {
  BoosterFixture mixed("y y r b\nr b y r\ny~ r b y");
  const std::string before = mixed.Board();
  mixed.Boosters().ItemClicked(Dice);
  mixed.Tap(0, 0);  // covered with ivy, but the dice shuffle the whole board
  mixed.Step(60 * 2);
  EXPECT_NE(mixed.Board(), before);
  EXPECT_EQ(mixed.CountOwned(Dice), 1);
  EXPECT_EQ(mixed.ActiveHolds(), "");
}

TEST(BoostersTest, CostNothingIfTheyAreCancelled) {
  UseReports reports;
  BoosterFixture bench("y r BO\nr - d1\ny y r");
  BoosterManager& boosters = bench.Boosters();
  boosters.ItemClicked(Hammer);
  EXPECT_TRUE(BoosterTapListener::Instance()->Host().Active());
  EXPECT_FALSE(TapListener::Instance()->Host().Active());
  for (const auto& [x, y] : {std::pair{2, 2}, {1, 1}}) bench.Tap(x, y);  // a bomb and an empty cell
  EXPECT_EQ(boosters.CurrentState(), State::Selected);
  boosters.ItemClicked(Hammer);
  EXPECT_EQ(boosters.CurrentState(), State::InGamePlay);
  boosters.ItemClicked(Anvil);
  EXPECT_TRUE(boosters.CancelSelection());
  EXPECT_FALSE(boosters.CancelSelection());
  EXPECT_EQ(bench.CountOwned(Hammer), 2);
  EXPECT_EQ(bench.CountOwned(Anvil), 2);
  EXPECT_EQ(reports.Count, 0);
  EXPECT_EQ(bench.ActiveHolds(), "");
}

TEST(BoostersTest, AreNotUsedIfTheyCannotBePaidFor) {
  UseReports reports;
  BoosterFixture bench("y r b\nr b y\ny y r");
  BoosterManager& boosters = bench.Boosters();
  const std::string board = bench.Board();

  // The player loses the last anvil between the click and the tap.
  boosters.ItemClicked(Anvil);
  bench.Data().Inventory.SetItemAmount(Anvil, 0, false, false);
  bench.Tap(0, 0);
  bench.Step(60);
  EXPECT_EQ(boosters.CurrentState(), State::InGamePlay);

  // Simulates a full disk with a read-only database.
  boosters.ItemClicked(Hammer);
  support::ExpectFailures(1);
  bench.Data().Database.ExecuteQuery("pragma query_only = 1");
  bench.Tap(0, 0);
  bench.Step(60);
  EXPECT_EQ(boosters.CurrentState(), State::InGamePlay);
  EXPECT_EQ(bench.Board(), board);
  EXPECT_EQ(reports.Count, 0);
  EXPECT_EQ(bench.ActiveHolds(), "");
}

TEST(BoostersTest, DoNotUseUpAHammerOnPiecesThatItCannotChange) {
  const struct {
    const char *Board, *Goal;
  } cases[] = {{"y r b\nr ha y\ny y r", "carrotgoal"},
               {"y r b\nr f1 y\ny y r", "bubblegoal"},
               {"y r b\nr e1 y\ny y r", "balloongoal"},
               {"y + +\nr CT +\ny y r", "cangoal"}};
  for (const auto& c : cases)
    for (const bool isNeeded : {true, false}) {
      SCOPED_TRACE(c.Goal);
      BoosterFixture bench(c.Board, {{isNeeded ? c.Goal : "duckgoal", 5}});
      bench.Boosters().ItemClicked(Hammer);
      bench.Tap(1, 1);
      bench.Step(60 * 5);  // longer than the hammer takes
      EXPECT_EQ(bench.CountOwned(Hammer), isNeeded ? 1 : 2);
      EXPECT_EQ(bench.Boosters().CurrentState(), isNeeded ? State::InGamePlay : State::Selected);
    }

  // The first hammer switches off one of two lights.
  BoosterFixture billboard("y r b\nr bb bb\ny y r", {{"billboardgoal", 2}});
  for (const char* light : {"on", "already off"}) {
    billboard.Boosters().ItemClicked(Hammer);
    billboard.Tap(1, 1);
    billboard.Step(60 * 5);
    EXPECT_EQ(billboard.CountOwned(Hammer), 1) << light;
  }
}

// The last duck waits for a moment before it flies to its goal. During that time, boosters can't be used,
// even if one was selected just before.
TEST(BoostersTest, CannotBeUsedWhileTheLevelIsBeingWon) {
  for (const int frames : {0, 1, 10, 40, 80}) {
    BoosterFixture bench("d1 y b\nr r g\ny b g", {{"duckgoal", 1}});
    bench.Level().CurrentGrid->ExplodeCell(&bench.Cell(0, 1));
    bench.Level().CurrentGrid->ExplodeCell(&bench.Cell(0, 0));
    ASSERT_TRUE(bench.StepUntil([&] { return !bench.IsSettled(); }));
    ASSERT_TRUE(bench.StepUntil([] { return !FallManager::AreThereFallingItems(); })) << "the duck must land";
    bench.Step(frames);
    bench.Boosters().ItemClicked(Hammer);
    bench.Step(5);
    bench.Tap(1, 0);
    EXPECT_TRUE(bench.StepUntil([&] { return bench.Level().LevelWon(); }));
    EXPECT_EQ(bench.CountOwned(Hammer), 2) << frames;
    EXPECT_EQ(bench.Boosters().CurrentState(), State::InGamePlay) << frames;
  }
}

TEST(BoostersTest, ComeFromOutsideAWideWindowAndReturn) {
  const std::pair<InventoryItemType, const char*> cases[] = {{Hammer, "Hammer"},
                                                             {BoxingGlove, "BoxingGlove/Arm"}};
  for (const auto& [type, name] : cases) {
    SCOPED_TRACE(name);
    engine::Camera::SetWindowSize({2560, 1080});
    BoosterFixture bench("y r b\nb r y\ny b b");
    bench.Boosters().ItemClicked(type);
    bench.Tap(0, 0);
    const engine::Node* tool = nullptr;
    const auto isVisible = [&] { return (tool = bench.Boosters().Boosters->Find(name)) && tool->Active(); };
    ASSERT_TRUE(bench.StepUntil(isVisible));
    EXPECT_LT(tool->WorldPosition().x, CameraHelper->Left.x);
    ASSERT_TRUE(bench.StepUntil([&] { return !isVisible(); }));
    EXPECT_LT(tool->WorldPosition().x, CameraHelper->Left.x);
  }
  engine::Camera::SetWindowSize({1080, 1920});
}

TEST(BoostersTest, EndWhenANewAttemptStarts) {
  BoosterFixture bench("y r b\nb r y\ny b b");
  bench.Boosters().ItemClicked(BoxingGlove);
  bench.Tap(0, 0);
  bench.Step(20);
  LevelBuilder::Instance()->RetryLevel({ItemType::Bomb});
  bench.Step(60 * 12);  // longer than the glove would have taken
  EXPECT_EQ(bench.Level().ItemCounts[size_t(Index(ItemType::Bomb))], 1)
      << "the new attempt must get the chosen bomb";
  EXPECT_EQ(bench.Boosters().CurrentState(), State::InGamePlay);
  EXPECT_EQ(bench.ActiveHolds(), "");
  EXPECT_TRUE(TapListener::Instance()->Host().Active());
}

}  // namespace
}  // namespace game
