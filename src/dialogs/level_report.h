// What the dialogs around a level share.
#pragma once

#include <string>

#include "analytics/json_level_end_data.h"

namespace game {

class Level;

// "Level 24", in the player's language.
std::string LevelTitle(int levelNo);
// The same for the level that was just played, which may be a stage of the league.
std::string PlayedLevelTitle(const Level& level);
// What is told of its end. What depends on how it ended is left to the caller: result, moves_made, level_max.
JsonLevelEndData ReportLevelEnd(const Level& level);

}  // namespace game
