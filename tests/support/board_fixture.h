// Plays a level without a screen. The test draws the board as text, taps cells, steps until the board has
// settled, and reads the result as text again.
//
//   BoardFixture bench({.Board = "y y r\n"
//                              "r r b",
//                     .Goals = {{"redcubegoal", 3}}});
//   bench.Tap(0, 0);
//   bench.StepUntilSettled();
//   EXPECT_EQ(bench.Board(), "- - r\ny y b");
#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "data/player_data.h"
#include "engine/files.h"
#include "engine/loop.h"
#include "levels/item_types.h"
#include "levels/level_meta_data.h"

namespace game {

class Cell;
class Item;
class Level;

// A level that is played by a test. Boards are drawn as described in assets/levels/README.md, with the top
// row first: "y" for a yellow cube, "RH" for a rocket, "Dy" for a disco ball, "-" for an empty cell, "." for
// no cell, and "*" after any of these for a bubble. Unplayable boards are accepted, but invalid codes and
// goals aren't.
// Board() returns balloons, ducks and obstacles as the name of their type with the number of their layers
// ("Crate2").
class BoardFixture {
 public:
  static constexpr int DefaultLevelNo = 30;  // a level without a tutorial

  struct Goal {
    std::string Name;  // such as "redcubegoal"; the names are in src/levels/item_catalogue.cpp
    int Count;
  };
  struct Setup {
    std::string Board;
    // Lines before the board in the drawing of the level, such as "wall a 25 r" for a wall.
    std::string LinesBeforeBoard = {};
    int Moves = 20;
    std::vector<Goal> Goals = {{"duckgoal", 100}};  // by default, the level can't be won
    // Codes of the pieces that fall in from above. If empty, no pieces enter.
    std::string Refill;
    std::vector<int> Stars = {100000, 200000, 300000};
    uint64_t Seed = 1;
    int LevelNo = DefaultLevelNo;
    // File for the player's data; if it is empty, the data is kept in memory.
    std::filesystem::path PlayerFile = {};
  };

  explicit BoardFixture(const Setup& setup);
  // Plays a stored level with its own pieces and goals, and with its tutorial if `withTutorial` is set.
  explicit BoardFixture(const LevelMetaData& level, int levelNo = DefaultLevelNo, uint64_t seed = 1,
                        bool withTutorial = false);
  ~BoardFixture();

  // Taps a cell, as a player would. If there is a tutorial, first waits until it allows the tap.
  void Tap(int x, int y);
  void Step(int frames = 1);
  // Steps until the board has settled, and returns the number of frames. Throws if it never does.
  int StepUntilSettled();
  // Steps until the condition is true, for 20 seconds of game time at most. Returns whether it is true:
  //   ASSERT_TRUE(bench.StepUntil([&] { return bench.Level().LevelWon(); }));
  bool StepUntil(const std::function<bool()>& condition);
  bool IsSettled() const;

  PlayerData& Data() { return _data; }
  game::Level& Level() const;
  game::Cell& Cell(int x, int y) const;
  // Returns the piece in a cell, or null.
  game::Item* ItemAt(int x, int y) const;

  // Returns the board as text: one line per row, with the top row first.
  std::string Board() const;
  // Returns all goals with the number of pieces still needed: "Duck 3, Bubble 0".
  std::string Goals() const;
  int MovesLeft() const;
  int Score() const;
  // Returns the board's active holds with their counts: "falls 2, taps 1". Empty if nothing blocks the board.
  std::string ActiveHolds() const;
  // Returns a hash of the level's state: the board, goals, moves left, score and random number generator.
  uint64_t Hash() const;

  // Returns the level that the constructor would play.
  static LevelMetaData MakeLevel(const Setup& setup);
  // Returns the content of a cell as Board() would.
  static std::string CodeOf(const game::Cell& cell);

 private:
  void Start(const LevelMetaData& level, int levelNo, uint64_t seed);

  engine::MemoryFiles _files;
  engine::Loop _loop;
  PlayerData _data;
};

}  // namespace game
