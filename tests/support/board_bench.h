// A level that is played without a screen: a board drawn as text, taps, steps until it is calm, and
// everything that matters as text again.
//
//   BoardBench bench({.Board = "y y r\n"
//                              "r r b",
//                     .Goals = {{"redcubegoal", 3}}});
//   bench.Tap(0, 0);
//   bench.StepUntilCalm();
//   EXPECT_EQ(bench.Board(), "- - -\n…");
#pragma once

#include <cstdint>
#include <filesystem>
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

// Boards are drawn as assets/levels/README.md says, rows from the top: "y" for a yellow cube, "RH" for a
// rocket, "Dy" for a disco ball, "-" for an empty cell, "." for none, "*" behind any of these for a bubble.
// Only what makes no sense at all is refused. Balloons, ducks and obstacles are read back by the name of
// their kind, with the number of their layers ("Crate2").
class BoardBench {
 public:
  struct Goal {
    std::string Name;
    int Count;
  };
  struct Setup {
    std::string Board;
    // Lines that a drawing has before the board, for walls, potions and further groups: "wall a 25 r".
    std::string Rules = {};
    int Moves = 20;
    std::vector<Goal> Goals = {{"duckgoal", 100}};
    // What falls in from above, by codes; nothing when it is empty. This is group 1.
    std::string Refill;
    std::vector<int> Stars = {100000, 200000, 300000};
    uint64_t Seed = 1;
    int LevelNo = 30;
    // Where the player's data is kept; in memory when it is empty.
    std::filesystem::path PlayerFile = {};
  };

  explicit BoardBench(const Setup& setup);
  // Plays a stored level, with the pieces and goals that it has, and with its tutorial when that is wanted.
  BoardBench(const LevelMetaData& level, int levelNo, uint64_t seed = 1, bool withTutorial = false);
  ~BoardBench();

  // Touches the cell as a finger does, and lifts it in the next frame. A tutorial is waited for until it
  // allows that.
  void Tap(int x, int y);
  void Step(int frames = 1);
  // Steps until nothing moves any more, and tells how many frames that took. Reports a failure when it never
  // ends.
  int StepUntilCalm();
  bool Calm() const;

  PlayerData& Data() { return _data; }
  game::Level& Level() const;
  game::Cell& Cell(int x, int y) const;
  // The piece in a cell, or none.
  game::Item* ItemAt(int x, int y) const;

  // The board as text, in the codes of the setup.
  std::string Board() const;
  // What the goals still need: "Duck 3, Bubble 1".
  std::string Goals() const;
  int MovesLeft() const;
  int Score() const;
  // Every hold that somebody keeps, with its number: "taps 1, falls 2"; empty when the board is free.
  std::string Holds() const;
  // All that decides how the game goes on, in one number.
  uint64_t Hash() const;

  static LevelMetaData MakeLevel(const Setup& setup);
  static std::string CodeOf(const game::Cell& cell);

 private:
  void Start(const LevelMetaData& level, int levelNo, uint64_t seed);

  engine::MemoryFiles _files;
  engine::Loop _loop;
  PlayerData _data;
};

}  // namespace game
