// What the device tells the player while the game is away.
#pragma once

#include <functional>
#include <optional>

#include "engine/per_run.h"

namespace game {

// Seconds left of the events in which the player takes part now; none for the others.
struct RunningEvents {
  std::optional<int> TeamChest, StarTournament, ChampionsLeague, TeamTournament;
};

struct Notifications {
  // Plans anew what the device will tell: lives that are back, a greeting after some days, the daily bonus,
  // the last hours of events. Called when the game is put away or ended. Nothing sounds in the night, from
  // 00:00 to 09:59: such a message waits until after ten or is left out.
  static void Prepare();

  // Tells which events run. Set by the events; without it there are none.
  static inline engine::PerRun<std::function<RunningEvents()>> Events;
};

}  // namespace game
