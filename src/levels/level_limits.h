// Limits that apply to every level.
#pragma once

namespace game {

// Boards have at most this many columns and rows.
inline constexpr int MaxBoardSize = 9;
// Levels have at most this many goals. Each goal has a slot in the top panel.
inline constexpr int MaxGoals = 4;

}  // namespace game
