// Levels as a person draws them, with the board as a picture of short codes: assets/levels/README.md has the
// rules.
#pragma once

#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>

#include "board/level_meta_data.h"
#include "items/tiled_editor_id.h"

namespace game {

// What is wrong with a drawing, and in which line; the first one is 1.
struct DrawingError : std::runtime_error {
  DrawingError(int line, const std::string& what) : std::runtime_error(what), Line(line) {}
  int Line;
};

// The level that the text shows, without a name. Throws a DrawingError for what the rules don't allow and for
// what nobody could play.
LevelMetaData ReadLevelDrawing(std::string_view text);

// The piece that a code stands for ("y", "BO", "Soap"), or none.
std::optional<TiledEditorId> PieceOfCode(std::string_view code);

}  // namespace game
