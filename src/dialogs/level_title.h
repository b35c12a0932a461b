// What dialogs call a level.
#pragma once

#include <string>

namespace game {

struct Attempt;

// "Level 24", in the player's language.
std::string LevelTitle(int levelNo);
// The same for one that is played, which may be "Stage 3" of the league.
std::string LevelTitle(const Attempt& attempt);

}  // namespace game
