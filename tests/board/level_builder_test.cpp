// The gameplay scene as it stands after a level was loaded.
#include "board/level_builder.h"

#include <gtest/gtest.h>

#include "board/cell.h"
#include "board/fall_manager.h"
#include "board/level.h"
#include "board/level_record.h"
#include "board/tessary_grid.h"
#include "data/player_data.h"
#include "engine/files.h"
#include "engine/guard.h"
#include "engine/loop.h"
#include "items/item.h"
#include "wire/codec.h"

namespace game {
namespace {

// Two rows of cubes; the left column goes on above the separator.
LevelMetaData SmallLevel() {
  LevelMetaData level{.Name = "Small", .Width = 3, .Height = 4, .MoveCount = 12};
  for (const int id : {6, 9, 1, 10, 0, 0, 0, 1, 22, 2, 1, 21})
    level.CellList.push_back({.TiledObject = TiledObjectMetaData{.Id = id}});
  level.GroupList = {{.Name = "group1", .Ratio = 1, .Items = {{.Id = 3}}, .UseForDrop = 1},
                     {.Name = "group2", .Items = {{.Id = 4}}}};
  level.GoalList = {
      {.Name = "balloongoal", .Count = 2}, {.Name = "duckgoal", .Count = 1}, {.Name = "nothing"}};
  level.Stars = {100, 200, 300};
  return level;
}

class LevelBuilderTest : public testing::Test {
 protected:
  ~LevelBuilderTest() override {
    EXPECT_EQ(engine::ReportedFailures(), _failures);
    engine::ResetPerRun();
  }

  void Play(const LevelMetaData& record) {
    files.Write(files.DataFolder() / OnlineLevelsFolder / "level", wire::WriteWithLength(record),
                engine::FileAccess::Everyone);
    LevelBuilder::CurrentLevelPath = "level";
    loop.LoadScene("GamePlayScene");
    Step(3);
  }
  void Step(int frames) {
    for (int i = 0; i < frames; ++i) loop.Step(false);
  }
  // The kinds of the pieces, row by row from the top; -1 for none, -2 for no cell.
  static std::vector<std::vector<int>> Board() {
    const TessaryGrid& grid = *LevelBuilder::ActiveLevel()->CurrentGrid;
    std::vector<std::vector<int>> rows(size_t(grid.Height));
    for (int y = 0; y < grid.Height; ++y)
      for (int x = 0; x < grid.Width; ++x) {
        const Cell& cell = *grid.At(x, y);
        rows[size_t(grid.Height - 1 - y)].push_back(!cell.Exists ? -2
                                                    : cell.HasItem()
                                                        ? Index(cell.CurrentItem()->GetMatchType())
                                                        : -1);
      }
    return rows;
  }

  engine::MemoryFiles files;
  engine::Loop loop;
  PlayerData data;

 private:
  const int _failures = engine::ReportedFailures();
};

TEST_F(LevelBuilderTest, ABoardStandsAsTheLevelSays) {
  Play(SmallLevel());
  const Level* level = LevelBuilder::ActiveLevel();
  ASSERT_TRUE(level);
  EXPECT_EQ(Board(), (std::vector<std::vector<int>>{{-2, 0, 3}, {1, 0, 2}}));
  EXPECT_EQ(level->MovesLeft(), 12);
}

}  // namespace
}  // namespace game
