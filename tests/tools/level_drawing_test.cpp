#include "tools/level_drawing.h"

#include <gtest/gtest.h>

#include "wire/codec.h"

namespace game {
namespace {

constexpr std::string_view duckPond = R"(# Ducks
moves 25
stars 100 200 300   # easy
goals 3 duck, 2 bubble
group 1 y r r
group 2 d1 d2, every 12, columns 1 2
board
  y  .  b
  --------
  1* +  +
  1  GD +
  d3 ba Soap*
)";

TEST(LevelDrawing, BecomesARecord) {
  const LevelMetaData level = ReadLevelDrawing(duckPond);
  EXPECT_EQ(level.MoveCount, 25);
  EXPECT_EQ(level.Stars, (std::vector{100, 200, 300}));
  ASSERT_EQ(level.GoalList.size(), 2u);
  EXPECT_EQ(level.GoalList[0].Name, "duckgoal");
  EXPECT_EQ(level.GoalList[0].Count, 3);

  ASSERT_EQ(level.GroupList.size(), 2u);
  const GroupMetaData &cubes = level.GroupList[0], &ducks = level.GroupList[1];
  EXPECT_EQ(cubes.Name, "group1");
  EXPECT_EQ(cubes.Items.size(), 3u);
  EXPECT_TRUE(cubes.UseForDrop == 1 && cubes.DropInterval == 0 && cubes.DropPosList.empty());
  EXPECT_EQ(ducks.DropInterval, 12);
  EXPECT_EQ(ducks.DropPosList, (std::vector{1, 2}));

  EXPECT_EQ(level.Width, 3);
  EXPECT_EQ(level.Height, 5);
  EXPECT_EQ(BoardHeight(level), 3);
  std::string cells;
  for (const CellMetaData& cell : level.CellList)
    cells += std::to_string(cell.TiledObject->Id) + (cell.BubbleCount ? "* " : " ");
  EXPECT_EQ(cells, "1 0 3 10 9 9 21* 9 9 21 121 9 43 63 76* ");
}

TEST(LevelDrawing, FaultsAreNamedWithTheirLine) {
  const struct {
    std::string_view Old, New;
    int Line;
    std::string_view What;
  } cases[] = {
      {"moves 25", "", 12, "the moves are missing"},
      {"moves 25", "moves 0", 2, "0 is no number from 1 to 999"},
      {"moves 25", "turns 25", 2, "turns means nothing here"},
      {"200 300", "200 200", 3, "200 is no number from 201 to 10000000"},
      {"3 duck", "3 dog", 4, "dog can't be a goal"},
      {"2 bubble", "3 bubble", 4, "there are only 2 of Bubble, which the goal wants 3 times"},
      {"y r r", "y r r, sometimes", 5, "a group can't have the rule \"sometimes\""},
      {"y r r", "y r r, every 5", 12, "no group falls in from above"},
      {"columns 1 2", "columns 1 9", 6, "9 is no number from 0 to 8"},
      {"1* +", "3* +", 10, "a piece belongs to a group that isn't there"},
      {"1* +", "+  +", 10, "a + belongs to no big piece"},
      {"GD +", "+ GD", 11, "a big piece needs a + to its right and above"},
      {"d3 ba", "d3 balloon", 12, "no piece has the code balloon"},
      {"d3 ba", "ba", 12, "2 cells in place of 3"},
      {"  --------\n", "y y y\ny y y\ny y y\ny y y\ny y y\ny y y\n", 8, "10 rows, there can be 1 to 9"},
  };
  for (const auto& [old, replacement, line, what] : cases) {
    std::string text(duckPond);
    text.replace(text.find(old), old.size(), replacement);
    try {
      ReadLevelDrawing(text);
      ADD_FAILURE() << "accepted in spite of: " << what;
    } catch (const DrawingError& error) {
      EXPECT_EQ(error.what(), what);
      EXPECT_EQ(error.Line, line) << what;
    }
  }
}

}  // namespace
}  // namespace game
