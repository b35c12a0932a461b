// What dialogs call a level.
#pragma once

#include <string>

namespace game {

struct LevelOutcome;

// "Level 24", in the player's language.
std::string LevelTitle(int levelNo);
// The same for a level that was played, which may be a stage of the league.
std::string LevelTitle(const LevelOutcome& outcome);

}  // namespace game
