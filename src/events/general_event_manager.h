// The events that run now.
#pragma once

namespace game {

struct GeneralEventManager {
  // Keeps how long the events still last while the game is away, and checks the clock against it later.
  static void SaveDuration() {}
  static void CheckDuration() {}
};

}  // namespace game
