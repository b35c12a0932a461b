// What the top panel shows while a level is played.
#include <gtest/gtest.h>

#include "board/cell.h"
#include "board/fall_manager.h"
#include "board/level.h"
#include "board/level_builder.h"
#include "board/level_record.h"
#include "board/tessary_grid.h"
#include "data/player_data.h"
#include "engine/files.h"
#include "engine/guard.h"
#include "engine/label.h"
#include "engine/loop.h"
#include "engine/sprite.h"
#include "play/score_bar_star.h"
#include "play/score_manager.h"
#include "play/tessary_top_panel.h"
#include "play/top_panel_goal_ui.h"
#include "wire/codec.h"

namespace game {
namespace {

class GoalsTest : public testing::Test {
 protected:
  // Two red cubes over two blue ones, and green ones that come in from above.
  GoalsTest() {
    LevelMetaData level{.Name = "Goals", .Width = 2, .Height = 2, .MoveCount = 1200};
    for (const int id : {2, 2, 3, 3})
      level.CellList.push_back({.TiledObject = TiledObjectMetaData{.Id = id}});
    level.GroupList = {{.Name = "group1", .Ratio = 1, .Items = {{.Id = 4}}, .UseForDrop = 1}};
    level.GoalList = {{.Name = "redcubegoal", .Count = 2}, {.Name = "greencubegoal", .Count = 50}};
    level.Stars = {100, 200, 400};
    files.Write(files.DataFolder() / OnlineLevelsFolder / "level", wire::WriteWithLength(level),
                engine::FileAccess::Everyone);
    LevelBuilder::CurrentLevelPath = "level";
    loop.LoadScene("GamePlayScene");
    Step(3);
  }
  ~GoalsTest() override {
    EXPECT_EQ(engine::ReportedFailures(), _failures);
    engine::ResetPerRun();
  }
  void Step(int frames) {
    for (int i = 0; i < frames; ++i) loop.Step(false);
  }
  static Level& CurrentLevel() { return *LevelBuilder::ActiveLevel(); }
  static void Tap(int x, int y) {
    CurrentLevel().CurrentGrid->UserPerfomedTouchOnCell(CurrentLevel().CurrentGrid->At(x, y));
  }
  const TessaryTopPanel& Panel() const { return *loop.FindFirst<TessaryTopPanel>(); }
  const TopPanelGoalUI& Goal(size_t index) const { return *Panel().GoalUIList[index]; }

  engine::MemoryFiles files;
  engine::Loop loop;
  PlayerData data;

 private:
  const int _failures = engine::ReportedFailures();
};

TEST_F(GoalsTest, AGoalCountsDownWhenItsPiecesArriveAndIsThenCheckedOff) {
  EXPECT_EQ(Panel().MovesLeftText->Text(), "1,200");
  EXPECT_EQ(Goal(0).CountText->Text(), "2");
  EXPECT_FALSE(Panel().GoalUIList[2]->Host().Active());

  Tap(0, 1);
  Step(2);
  EXPECT_EQ(Panel().MovesLeftText->Text(), "1,199");
  EXPECT_EQ(Goal(0).CountText->Text(), "2") << "they still fly";
  EXPECT_EQ(Goal(0).GetActiveCollectAnimationsCount(), 2);
  EXPECT_TRUE(CurrentLevel().IsGoalCompleted(ItemType::SolidColor2));
  EXPECT_TRUE(FallManager::AreThereActiveAnimations());

  Step(120);
  EXPECT_EQ(Goal(0).CountText->Text(), "0");
  EXPECT_FALSE(Goal(0).CountText->Enabled());
  EXPECT_TRUE(Goal(0).CheckImage->Active());
  EXPECT_FALSE(Goal(1).CheckImage->Active());
  EXPECT_FALSE(FallManager::AreThereActiveAnimations());
}

}  // namespace
}  // namespace game
