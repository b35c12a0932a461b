// The whole game, from one level to the next.
#include <gtest/gtest.h>

#include "board/level.h"
#include "board/level_builder.h"
#include "engine/guard.h"
#include "shell/game_run.h"
#include "shell/loading_screen_displayer.h"
#include "shell/tessary_scene_manager.h"
#include "support/dialog_hand.h"

namespace game {
namespace {

// Steps until it is so, for a minute of play at most.
template <class F>
bool WaitFor(const DialogHand& hand, F&& isSo) {
  for (int i = 0; i < 60 * 60 && !isSo(); ++i) hand.Step();
  return isSo();
}

// Everything is collected at once.
void Win(Level& level) {
  for (const Goal& goal : std::vector<Goal>(level.Goals))
    for (int i = 0; i < goal.Count; ++i) level.DecreaseGoal(goal.Type, true);
}

TEST(NewPlayer, GoesFromTheFirstLevelStraightIntoTheSecond) {
  const int failures = engine::ReportedFailures();
  const engine::MemoryFiles files;
  engine::Loop loop;
  GameRun run;
  const DialogHand hand;
  const auto plays = [&](int levelNo) {
    const Level* level = LevelBuilder::ActiveLevel();
    return level && level->LevelNo == levelNo && !TessarySceneManager::IsInLoading() &&
           !LoadingScreenDisplayer::IsLoadingBeingDiplayed() && !DialogManager::AreThereActiveDialogs();
  };
  loop.LoadScene("InitialScene");
  ASSERT_TRUE(WaitFor(hand, [&] { return plays(1); }));
  Win(*LevelBuilder::ActiveLevel());
  ASSERT_TRUE(WaitFor(hand, [&] { return hand.Front() == "WinDialog"; }));
  hand.Step(30);
  hand.Press("Continue");
  ASSERT_TRUE(WaitFor(hand, [&] { return plays(2); }));
  EXPECT_EQ(run.Data->Levels.GetHighestLevelUserWon(), 1);
  EXPECT_EQ(engine::ReportedFailures(), failures);
}

}  // namespace
}  // namespace game
