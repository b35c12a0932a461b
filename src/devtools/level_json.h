// Levels as JSON, for people to read and compare.
#pragma once

#include <string>

#include "levels/level_meta_data.h"

namespace game {

// One line of plain ASCII: the record's members by their names, in the order of the record. What is missing
// is null, and lists are there even when they are empty.
std::string LevelJson(const LevelMetaData& level);

}  // namespace game
