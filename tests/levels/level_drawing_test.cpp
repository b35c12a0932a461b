#include "levels/level_drawing.h"

#include <gtest/gtest.h>

#include "board/level_builder.h"
#include "items/item.h"
#include "levels/item_catalogue.h"
#include "levels/level_codes.h"
#include "levels/level_record.h"
#include "support/board_fixture.h"
#include "wire/codec.h"

namespace game {
namespace {

// Lists the content of each cell: the name and the properties of its piece, "*" for a bubble and "~" for a
// covering item. Colours and directions are stored as numbers.
std::string Cells(const LevelMetaData& level) {
  std::string text;
  for (const CellMetaData& cell : level.CellList) {
    text += Name(TiledEditorId(cell.TiledObject->Id));
    for (const MapFieldEntry& entry : cell.TiledObject->Properties)
      text += " " + *entry.key + "=" + *entry.value;
    if (cell.BubbleCount) text += '*';
    if (cell.CellItemId == Index(TiledEditorId::IvyItem)) text += '~';
    const auto cellNo = &cell - level.CellList.data() + 1;
    text += cellNo % level.Width ? ", " : "\n";
  }
  return text;
}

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

TEST(LevelDrawing, IsReadIntoARecord) {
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
  EXPECT_EQ(Cells(level),
            "SolidColor1, None, SolidColor3\n"
            "Seperator, Empty, Empty\n"
            "Group1*, Empty, Empty\n"
            "Group1, GiantDuck, Empty\n"
            "Duck3, Balloon, Soap*\n");
}

constexpr std::string_view pencilCase = R"(moves 20
stars 1 2 3
goals 30 carrot, 4 soda, 1 frame
potions y b
wall a 25 r
group 1 y r
group 2 br, start, turn 2, barrel 2 0 1
board
  +     [2]  ba/a -/a  [-]~
  My^12 1*~  y3   +    +
  Mr<7  +    ha   Sy   +
)";

TEST(LevelDrawing, CanContainMarksMarkersAndWalls) {
  const LevelMetaData level = ReadLevelDrawing(pencilCase);
  EXPECT_EQ(Cells(level),
            "Empty, Group2 frame=1, Balloon wall=a capacity=25 matchtype=1 order=0, "
            "Empty wall=a capacity=25 matchtype=1 order=0, Frame~\n"
            "BlasterYellowUp direction=1 capacity=12 matchtype=0 order=0, Group1*~, ColorCrateYellow2, "
            "Empty, Empty\n"
            "BlasterRedLeft direction=4 capacity=7 matchtype=1 order=1, Empty, MagicHat, ColoredSodaYellow, "
            "Empty\n");
  EXPECT_EQ(level.PotionColorData, (std::vector{0, 2}));
  const GroupMetaData& barrels = level.GroupList[1];
  EXPECT_EQ(barrels.BarrelWeights, "r:2,b:0,d:1");
  EXPECT_EQ(barrels.GeneratePerTurn, 2);
  EXPECT_EQ(barrels.UseForDrop, 0);
}

TEST(LevelDrawing, PlacesWallSignsWhereTheyHideNeitherEachOtherNorFreeCubes) {
  const LevelMetaData level = ReadLevelDrawing(R"(moves 20
stars 1 2 3
goals 30 yellow
wall a 25 r
wall b 25 b
group 1 y r b
board
  1/a 1/a 1/a 1/a 1/a
  1/a 1/a 1/a 1/a 1/a
  1/a 1   1   1   1/a
  1/a 1   1/b 1   1/a
  1/a 1   1   1   1/a
)");
  const auto offset = [&](int column, int row) {
    return PropertyOf(*level.CellList[size_t(row * level.Width + column)].TiledObject, "offset");
  };
  EXPECT_EQ(offset(0, 4), "0:1.5") << "the sign of wall a must move up to the top bar of the wall";
  EXPECT_EQ(offset(2, 3), "") << "the sign of wall b must be in the middle of the wall";
}

// Writing a level as a drawing and reading it again must not change the level.
TEST(LevelDrawing, CanBeWrittenAndReadAgainForEveryLevel) {
  const auto content = [](const LevelMetaData& level) { return wire::WriteWithLength(level); };
  std::vector<LevelMetaData> levels{ReadLevelDrawing(duckPond), ReadLevelDrawing(pencilCase)};
  for (int levelNo = 1; levelNo <= CountLevels(); ++levelNo) levels.push_back(*LoadLevelRecord(levelNo));
  for (const LevelMetaData& level : levels) {
    LevelMetaData again = ReadLevelDrawing(WriteLevelDrawing(level));
    again.Name = level.Name;
    ASSERT_EQ(content(again), content(level)) << WriteLevelDrawing(level);
  }
}

// The level editor can put an empty cage into a cell that a big piece covers.
TEST(LevelDrawing, CanBeReadAgainIfABigPieceCoversAnEmptyCage) {
  LevelMetaData level = ReadLevelDrawing(duckPond);
  level.CellList[11].TiledObject->Id = Index(TiledEditorId::Frame);  // to the right of the giant duck
  EXPECT_NO_THROW(ReadLevelDrawing(WriteLevelDrawing(level)));
}

// Random pieces have no type of their own. Looking it up would print an error whenever the level is packed.
TEST(LevelDrawing, CanContainRandomDucksWithoutPrintingErrors) {
  std::string drawing(duckPond);
  drawing.replace(drawing.find("d3 ba"), 2, "2 ");
  testing::internal::CaptureStderr();
  ReadLevelDrawing(drawing);
  EXPECT_EQ(testing::internal::GetCapturedStderr(), "");
}

// The check of a drawing creates no pieces, so it has its own list of those that don't fit into bubbles.
TEST(LevelDrawing, AllowsBubblesAroundAllPiecesThatFitIntoThem) {
  const BoardFixture bench({.Board = "y"});
  for (int i = 0; i < ItemTypeCount; ++i) {
    const ItemInfo& info = GetItemInfo(ItemType(i));
    if (!info.IsPiece() || info.EditorIds.empty()) continue;
    const TiledEditorId id = info.EditorIds.front();
    const Item* piece = LevelBuilder::Instance()->CreateItem({.ItemType = info.Type, .TiledEditorId = id});
    std::string drawing(duckPond), message;
    drawing.replace(drawing.find("d3 ba"), 2, GetPieceCode(id) + "*");
    try {
      ReadLevelDrawing(drawing);
    } catch (const LevelDrawingError& error) {
      message = error.what();
    }
    EXPECT_EQ(!message.ends_with("cannot be in a bubble"), piece->CanBeInsideBubble()) << Name(info.Type);
  }
}

// Each case changes a text in duckPond or, if it isn't there, in pencilCase.
TEST(LevelDrawing, ReportsErrorsWithTheirLine) {
  const struct {
    std::string_view Old, New;
    int Line;
    std::string_view Message;
  } cases[] = {
      {"moves 25", "", 12, "the moves are missing"},
      {"moves 25", "moves 0", 2, "0 is not a number from 1 to 999"},
      {"moves 25", "turns 25", 2, "unexpected word turns"},
      {"200 300", "200 200", 3, "200 is not a number from 201 to 10000000"},
      {"3 duck", "3 dog", 4, "dog cannot be a goal"},
      {"2 bubble", "3 bubble", 4, "there are only 2 of Bubble, but the goal needs 3"},
      {"y r r", "y r r, sometimes", 5, "invalid group rule \"sometimes\""},
      {"y r r", "y r r, every 5", 12, "no group refills the board"},
      {"group 2", "group 1", 6, "there are two lines for group1"},
      {"columns 1 2", "columns", 6, "invalid group rule \"columns\""},
      {"columns 1 2", "columns 1 9", 6, "9 is not a number from 0 to 8"},
      {"columns 1 2", "columns 1 3", 6, "there is no column 3, the last column is 2"},
      {"2 bubble", "1 duck", 4, "there are two goals for Duck"},
      {"d3 ba", "d3 ha", 6, "no duck can reach the bottom of column 1: MagicHat is in the way"},
      {"1  GD +\n  d3 ba", "d3 GD +\n  ha ba", 11,
       "no duck can reach the bottom of column 0: MagicHat is in the way"},
      {"25 r", "25 g", 5, "25 green cubes are needed, but there are not enough"},
      {"Mr<7", "Mb<7", 11, "7 blue cubes are needed, but there are not enough"},
      {"1* +", "3* +", 10, "a piece belongs to a missing group"},
      {"1* +", "+  +", 10, "a + does not belong to a big piece"},
      {"GD +", "+ GD", 11, "a big piece needs a + for each of its other cells"},
      {"y  .  b", "+  +  b\n  GD +  b", 9, "a big piece cannot wait above the board"},
      {"d3 ba", "d3 balloon", 12, "no piece has the code balloon"},
      {"d3 ba", "ba", 12, "2 cells instead of 3"},
      {"  --------\n", "y y y\ny y y\ny y y\ny y y\ny y y\ny y y\n", 8,
       "10 rows, but there can only be 1 to 9"},
      {"4 soda", "5 soda", 3, "there are only 4 of Soda, but the goal needs 5"},
      {"1 frame", "3 frame", 3, "there are only 2 of Cage, but the goal needs 3"},
      {"1 frame", "1 frame, 1 soap", 3, "soap needs a free goal for its bubbles"},
      {"br, start", "GD, start", 7, "GiantDuck cannot be in a group"},
      {"wall a", "wall b", 9, "unexpected /a after a piece"},
      {"-/a  [-]~", "-  [-]/a", 5, "the cells of wall a are not connected"},
      {"My^12", "Mo^12", 10, "there is no orange marker"},
      {"My^12", "BlasterYellowUp", 10, "a marker needs a direction and a number of cubes"},
      {"ha", "ha*", 11, "MagicHat cannot be in a bubble"},
      {"Sy", "[Sy]", 11, "a big piece cannot be in a cage or a wall"},
      {"y3", "Safe", 10, "Safe is not a piece"},
  };
  for (const auto& [old, replacement, line, message] : cases) {
    std::string text(duckPond.find(old) != duckPond.npos ? duckPond : pencilCase);
    text.replace(text.find(old), old.size(), replacement);
    try {
      ReadLevelDrawing(text);
      ADD_FAILURE() << "accepted despite: " << message;
    } catch (const LevelDrawingError& error) {
      EXPECT_EQ(error.what(), message);
      EXPECT_EQ(error.Line, line) << message;
    }
  }
}

}  // namespace
}  // namespace game
