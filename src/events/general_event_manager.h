// The events that run now.
#pragma once

namespace game {

struct GeneralEventManager {
  // Finds out which events run. Called once, when the player's data is up to date.
  static void Init() {}
  // Keeps how long the events still last while the game is away, and checks the clock against it later.
  static void SaveDuration() {}
  static void CheckDuration() {}
  // Whether the dialog of an event has come up by itself since this was asked last.
  static bool DidShowInfoPopupAutomatically() { return false; }
};

}  // namespace game
