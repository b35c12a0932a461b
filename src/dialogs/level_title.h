// Localised titles of levels and league stages.
#pragma once

#include <string>

namespace game {

struct Attempt;

// Returns "Level 24" in the player's language.
std::string LevelTitle(int levelNo);
// Returns the title of an attempt: "Level 24", or "Stage 3" in the league.
std::string LevelTitle(const Attempt& attempt);

}  // namespace game
