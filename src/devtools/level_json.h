// Levels as JSON, for people to read and compare.
#pragma once

#include <string>

#include "levels/level_meta_data.h"

namespace game {

// Returns the record as one line of plain ASCII, with its members in the order of their declaration. Missing
// values are null. Empty lists are included.
std::string LevelJson(const LevelMetaData& level);

}  // namespace game
