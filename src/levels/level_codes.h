// The short codes by which levels name the pieces: assets/levels/README.md lists them.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "levels/match_type.h"
#include "levels/tiled_editor_id.h"

namespace game {

// The piece that a code stands for ("y", "BO", "Soap"), or none.
std::optional<TiledEditorId> PieceOfCode(std::string_view code);

// The code of a piece: its short one, or its name where it has none.
std::string CodeOfPiece(TiledEditorId piece);

// The colour that a letter stands for; None for any other text.
MatchType ColorOfCode(std::string_view letter);
char CodeOfColor(MatchType color);

}  // namespace game
