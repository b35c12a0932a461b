// The geometry of the board: groups of matching pieces, rings of cells around a centre, and the frame around
// the board.
#include "board/match_finder.h"

#include <gtest/gtest.h>

#include "board/border_builder.h"
#include "board/cell.h"
#include "board/grid_extensions.h"
#include "board/level.h"
#include "board/tessary_grid.h"
#include "engine/loop.h"
#include "engine/sprite.h"
#include "engine/template.h"
#include "items/solid_color_item.h"
#include "support/board_fixture.h"

namespace game {
namespace {

// Each case checks the group in the lower left corner.
TEST(MatchFinder, KnowsWhatAGroupCreates) {
  using enum ItemType;
  struct Case {
    const char* Board;
    int Size;
    ItemType Created, Combo;
  };
  const Case cases[] = {
      {"y r b\nr y b", 1, None, None},
      {"y . r\nr y r\nr b r", 2, None, None},
      {"r r b\nr y b\nr g g", 4, None, None},
      {"r r r\nr y b\nr g g", 5, Rocket, None},
      {"r r r\nr y r\nr g r", 7, Bomb, None},
      {"r r r\nr r r\nr r r", 9, DiscoBall, None},
      {"BO y\nr RH", 1, None, None},
      {"BO y\nBO RH", 3, None, DoubleBomb},
      {"RV y\nRH y", 2, None, DoubleRocket},
      {"RV y\nBO y", 2, None, RocketAndBomb},
      {"RV y\nDr y", 2, None, DiscoBallAndRocket},
      {"RV BO\nDr y", 3, None, DiscoBallAndBomb},
      {"Dr BO\nRH Db", 4, None, DoubleDiscoBall},
  };
  for (const Case& test : cases) {
    BoardFixture bench({.Board = test.Board});
    const auto group = bench.Level().CurrentGrid->GetMatch(&bench.Cell(0, 0));
    ASSERT_TRUE(group);
    EXPECT_EQ(group->Size, test.Size) << test.Board;
    EXPECT_EQ(group->CanGenerateSpecialItem ? group->SpecialItemType : None, test.Created) << test.Board;
    EXPECT_EQ(group->ComboType, test.Combo) << test.Board;
  }
}

// A tapped group never contains falling cubes, and a falling cube separates the groups on both sides of it.
// The list of all groups includes falling cubes, and contains each cell at most once.
TEST(MatchFinder, SeparatesGroupsAtFallingCubes) {
  BoardFixture bench({.Board = "r r r r\nBO RH y -"});
  const TessaryGrid& grid = *bench.Level().CurrentGrid;
  bench.ItemAt(1, 1)->IsFalling = true;
  EXPECT_EQ(grid.GetMatch(&bench.Cell(0, 1))->Size, 1);
  EXPECT_EQ(grid.GetMatch(&bench.Cell(1, 1))->Size, 0);
  EXPECT_EQ(grid.GetMatch(&bench.Cell(3, 1))->Size, 2);
  EXPECT_FALSE(grid.GetMatch(&bench.Cell(3, 0)));

  std::vector<MatchGroup> groups;
  grid.PopulateAllMatchesIntoList(groups);
  std::vector<int> sizes;
  for (const MatchGroup& group : groups) sizes.push_back(group.Size);
  EXPECT_EQ(sizes, (std::vector<int>{2, 4, 1})) << "the special items, the red cubes, the yellow cube";
  EXPECT_TRUE(groups[1].AtLeastOneFalling);
}

// Cubes in a large group show the special item that they would create, until the group is too small.
TEST(HintManager, MarksTheCubesOfLargeGroups) {
  const struct {
    const char *Board, *Picture;
  } cases[] = {{"r r r r r\nb y r r r\ny g b r r", "items/cube_red_disco"},
               {"r r r r r\nb y r r b\ny g b y b", "items/cube_red_bomb"},
               {"r r r r r\nb y b y b\ny g b y b", "items/cube_red_rocket"}};
  for (const auto& c : cases) {
    BoardFixture bench({.Board = c.Board});
    const auto cube = [&](int x, int y) { return static_cast<const SolidColorItem*>(bench.ItemAt(x, y)); };
    const auto look = [&](int x, int y) { return cube(x, y)->CurrentSpriteRenderer->Picture.Name(); };
    bench.Step(2);
    EXPECT_EQ(look(1, 2), c.Picture);
    EXPECT_TRUE(cube(1, 2)->IsHinted());
    EXPECT_EQ(look(1, 0), "items/cube_green");
    EXPECT_FALSE(cube(1, 0)->IsHinted());
    bench.Level().CurrentGrid->ExplodeCell(&bench.Cell(2, 2));
    bench.Step(2);
    EXPECT_EQ(look(1, 2), "items/cube_red");
    EXPECT_FALSE(cube(1, 2)->IsHinted());
  }
}

// --- Empty boards ---

struct Board {
  // `rows`: from the top; "." is a hole.
  explicit Board(const std::vector<std::string>& rows)
      : Grid(engine::Node::Make("Level").Add<Level>(), MakeCells(rows), int(rows[0].size()),
             int(rows.size())) {}

  static std::vector<Cell*> MakeCells(const std::vector<std::string>& rows) {
    std::vector<Cell*> cells;
    for (size_t x = 0; x < rows[0].size(); ++x)
      for (size_t y = 0; y < rows.size(); ++y) {
        Cell& cell = *engine::Template::Find("Board/cell")->Instantiate().Get<Cell>();
        cell.X = int(x);
        cell.Y = int(y);
        cell.Exists = rows[rows.size() - 1 - y][x] != '.';
        cells.push_back(&cell);
      }
    return cells;
  }

  engine::Loop Loop;
  TessaryGrid Grid;
};

TEST(GridExtensions, PutsEachCellAroundTheCentreIntoOneRing) {
  const Board board(std::vector<std::string>(9, "oooo.oooo"));
  // Returns a drawing of the board in which each cell, even if it is a hole, shows the number of its ring.
  const auto ringsAround = [&](int x, int y) {
    std::vector<std::string> rows(9, "xxxxxxxxx");
    for (char number = '0'; const auto& ring : GetCircles(board.Grid, *board.Grid.At(x, y))) {
      for (const Cell* cell : ring) {
        char& shown = rows[size_t(8 - cell->Y)][size_t(cell->X)];
        EXPECT_EQ(shown, 'x') << cell->ToString() << " is in two rings";
        shown = number;
      }
      ++number;
    }
    std::string text = "\n";
    for (const std::string& row : rows) text += row + "\n";
    return text;
  };
  EXPECT_EQ(ringsAround(0, 0), R"(
777889999
666778899
555667889
444556789
334455678
223345678
112344567
001234567
x01234567
)");
  EXPECT_EQ(ringsAround(4, 4), R"(
544333445
433222334
432111234
321000123
3210x0123
321000123
432111234
433222334
544333445
)");
}

// Returns a drawing of the board's frame. Each border picture is shown as its hexadecimal number, and the
// inside of the board as "#".
std::vector<std::string> FrameOf(const TessaryGrid& grid) {
  std::vector<std::string> frame(size_t(grid.Height * 2 + 1), std::string(size_t(grid.Width * 2 + 1), ' '));
  for (const Cell* cell : grid.WalkOnAll())
    for (size_t place = 0; place < cell->Borders.size(); ++place) {
      const engine::Sprite* border = cell->Borders[place].Get();
      if (!border || !border->Host().ActiveSelf()) continue;
      const size_t column = size_t(cell->X) * 2 + place % 3, row = size_t(cell->Y) * 2 + place / 3;
      char& shown = frame[frame.size() - 1 - row][column];
      EXPECT_EQ(shown, ' ') << "each place must be drawn only once";
      const std::string& name = border->Picture.Name();
      shown = "0123#56789abcde"[std::stoi(name.substr(name.rfind('_') + 1))];
    }
  return frame;
}

TEST(BorderBuilder, FramesTheBoardAndItsHoles) {
  using Rows = std::vector<std::string>;
  const std::pair<Rows, Rows> cases[] = {
      {{"o"}, {"678", "3#5", "012"}},
      {{"o.", ".o"}, {"678  ", "3#5  ", "01978", "  3#5", "  012"}},
      {{".o", "o."}, {"  678", "  3#5", "67a12", "3#5  ", "012  "}},
      {{"ooo", "o.o", "ooo"}, {"6777778", "3#####5", "3#c1b#5", "3#5 3#5", "3#e7d#5", "3#####5", "0111112"}},
  };
  for (const auto& [rows, frame] : cases) {
    Board board(rows);
    BorderBuilder::Build(board.Grid);
    EXPECT_EQ(FrameOf(board.Grid), frame);
  }
}

}  // namespace
}  // namespace game
