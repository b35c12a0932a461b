// Saves the player's data when the game goes to the background or ends. Notifies the game server when the
// player returns.
#pragma once

#include "shell/persistent_singleton.h"

namespace game {

// Saves the player's data when the game goes to the background, because the system may kill a game that is in
// the background.
class FocusListener : public PersistentSingleton<FocusListener> {
 public:
  // Creates the listener. Called at startup, just before the map or a level is loaded.
  static void Init();

  // If the game crashed during a level, gives back the life and the crowns that the level has cost. Called at
  // startup, before the map or a level is loaded.
  static void RestoreGamePlayCrash();

  void OnPause(bool paused) override;
  void OnQuit() override;

 private:
  void FocusOut();
  void FocusIn();

  double _lastFocusOutAt = 0;  // when the game last went to the background, in seconds since startup
  bool _wasLevelOpen = false;  // a level was in progress when the game went to the background
};

}  // namespace game
