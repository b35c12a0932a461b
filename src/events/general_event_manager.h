// The events that run now.
#pragma once

namespace game {

struct GeneralEventManager {
  // Finds out which events run. Called once, when the player's data is up to date.
  static void Init() {}
  // Keeps how long the events still last while the game is away, and checks the clock against it later.
  static void SaveDuration() {}
  static void CheckDuration() {}
};

}  // namespace game
