// When the game last went to the background or returned. FocusListener updates these values.
#pragma once

#include "engine/per_run.h"

namespace game {

// Incremented whenever the game goes to the background or returns to the foreground. If this has happened
// since a request was sent, the response counts as late.
inline engine::PerRun<int> FocusCounter{0};
// Time at which the game last returned to the foreground, in seconds of game time.
inline engine::PerRun<double> LastTimeFocused{0};

}  // namespace game
