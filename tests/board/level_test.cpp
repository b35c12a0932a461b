// Goals and colours of a level.
#include "board/level.h"

#include <gtest/gtest.h>

#include "engine/node.h"
#include "play/tessary_top_panel.h"
#include "play/top_panel_goal_ui.h"
#include "support/board_fixture.h"

namespace game {
namespace {

// The bubble goal gets its check mark only after the last soap is gone, because soap can create more bubbles.
TEST(Level, ChecksOffBubblesOnlyAfterTheSoap) {
  BoardFixture bench({.Board = "r r\nb b", .Goals = {{"soapgoal", 1}, {"bubblegoal", 1}, {"duckgoal", 9}}});
  Level& level = bench.Level();
  ASSERT_EQ(bench.Goals(), "Duck 9, Bubble 1, Soap 1");
  const auto isCheckedOff = [&] {
    constexpr size_t bubbleGoal = 1;
    bench.Step(5);  // the check mark appears a moment later
    return level.CurrentTopPanel->GoalUIList[bubbleGoal]->CheckImage->Active();
  };
  level.DecreaseGoal(ItemType::Bubble);
  EXPECT_EQ(bench.Goals(), "Duck 9, Bubble 0, Soap 1");
  EXPECT_FALSE(isCheckedOff());
  level.IncreaseGoal(ItemType::Bubble);
  level.DecreaseGoal(ItemType::Soap);
  level.DecreaseGoal(ItemType::Bubble);
  EXPECT_TRUE(isCheckedOff());
}

TEST(Level, CyclesThroughThePotionColors) {
  using enum MatchType;
  using Colors = std::vector<game::MatchType>;
  constexpr int unused = -1, invalid = 7;
  const std::pair<std::vector<int>, Colors> cases[] = {
      {{unused, Index(Green), invalid}, {Green, None, Green}},
      // If the level stores no potion colours, potions use the colours of the cubes in the refill.
      {{}, {Yellow, Red, Yellow}},
  };
  for (const auto& [stored, expected] : cases) {
    LevelMetaData record = BoardFixture::MakeLevel({.Board = "r r", .Refill = "y r d1 y"});
    record.PotionColorData.assign(stored.begin(), stored.end());
    BoardFixture bench(record);
    int index = -1;
    Colors colors;
    for (size_t i = 0; i < expected.size(); ++i) colors.push_back(bench.Level().GetNextMatchType(index));
    EXPECT_EQ(colors, expected);
    EXPECT_EQ(bench.Level().GetPotionMatchTypeIndex(expected[1]), 1);
    EXPECT_EQ(bench.Level().GetPotionMatchTypeIndex(Purple), -1);
  }
}

}  // namespace
}  // namespace game
