// Levels as a person draws them, with the board as a picture of short codes: assets/levels/README.md has the
// rules.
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

// What is wrong with a drawing, and in which line; the first one is 1.
struct DrawingError : std::runtime_error {
  DrawingError(int line, const std::string& what) : std::runtime_error(what), Line(line) {}
  int Line;
  // "0007_up_and_away.txt:3: q is no color"
  std::string In(const std::filesystem::path& file) const;
};

// The level that the text shows, without a name. Throws a DrawingError for what the rules don't allow and for
// what nobody could play.
LevelMetaData ReadLevelDrawing(std::string_view text);

// Its two steps. The first one only reads, so that parts of a level will do; it knows which line says what.
struct DrawnLevel {
  LevelMetaData Level;
  int LastLine = 0, GoalsLine = 0;
  std::vector<int> GroupLines, RowLines;
  std::set<size_t> Parts;                // the cells that are drawn as part of a big piece
  std::map<std::string, int> WallLines;  // by the names of the walls
};
DrawnLevel ReadDrawing(std::string_view text);
void CheckDrawing(const DrawnLevel& drawing);

// The same the other way round, for a level that could be drawn: reading it gives that level again.
std::string DrawLevel(const LevelMetaData& level);

// The marker with that place among the variants of its kind, which wants so many cubes of its colour.
TiledObjectMetaData MakeMarker(int variant, int capacity, int order);
// A property of the piece; empty when it has none of that name.
std::string PropertyOf(const TiledObjectMetaData& piece, std::string_view key);

}  // namespace game
