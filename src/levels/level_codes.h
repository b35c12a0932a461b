// Short codes of the pieces in level files, as listed in assets/levels/README.md.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "levels/match_type.h"
#include "levels/tiled_editor_id.h"

namespace game {

// Returns the piece for a code ("y", "BO", "Soap"), or none.
std::optional<TiledEditorId> ParsePieceCode(std::string_view code);

// Returns the short code of a piece, or its name if it has no short code.
std::string GetPieceCode(TiledEditorId piece);

// Returns the colour for a letter; None for any other text.
MatchType ParseColorCode(std::string_view letter);
char GetColorCode(MatchType color);

}  // namespace game
