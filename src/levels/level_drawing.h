// Reads and writes levels as text files in which the board is drawn with short codes. The rules are in
// assets/levels/README.md.
#pragma once

#include <filesystem>
#include <map>
#include <set>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "levels/level_meta_data.h"

namespace game {

// An error in a drawing. Lines are counted from 1.
struct LevelDrawingError : std::runtime_error {
  LevelDrawingError(int line, const std::string& what) : std::runtime_error(what), Line(line) {}
  int Line;
  // Returns the message with the file and line in front: "0007_up_and_away.txt:3: q is not a colour"
  std::string MessageIn(const std::filesystem::path& file) const;
};

// Reads a level from its drawing. The level's name stays empty, because drawings don't contain it. Throws a
// LevelDrawingError if the text breaks a rule or if the level can't be played.
LevelMetaData ReadLevelDrawing(std::string_view text);

// A parsed drawing, with line numbers for error messages. ParseLevelDrawing also accepts incomplete levels,
// but CheckLevelDrawing throws a LevelDrawingError if the level can't be played. ReadLevelDrawing calls both.
struct LevelDrawing {
  LevelMetaData Level;
  int LastLine = 0, GoalsLine = 0;
  std::vector<int> GroupLines, RowLines;
  std::set<size_t> CoveredCells;         // cells drawn as +, because a big piece covers them
  std::map<std::string, int> WallLines;  // by name of the wall
};
LevelDrawing ParseLevelDrawing(std::string_view text);
void CheckLevelDrawing(const LevelDrawing& drawing);

// Returns the drawing of a level. Reading this drawing gives the same level again, unless the level has
// contents that drawings can't express.
std::string WriteLevelDrawing(const LevelMetaData& level);

// Creates a blaster, called "marker" in level drawings. `variant`: index into the editor ids of blasters,
// which determines the colour and direction. `capacity`: number of cubes that it collects. `order`: among
// blasters of one colour, the one with the lowest order is filled first.
TiledObjectMetaData MakeMarker(int variant, int capacity, int order);
// Returns a property of the piece, or an empty string if the piece doesn't have it.
std::string PropertyOf(const TiledObjectMetaData& piece, std::string_view key);
// Returns a property that is a number, or 0 if the piece doesn't have it.
int NumberOf(const TiledObjectMetaData& piece, std::string_view key);

}  // namespace game
