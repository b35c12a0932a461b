// Levels as JSON, for people to read and compare.
#pragma once

#include <string>

#include "levels/level_meta_data.h"

namespace game {

// Returns one line of plain ASCII with the record's members in their order. Missing values are null. Empty
// lists are included.
std::string LevelJson(const LevelMetaData& level);

}  // namespace game
