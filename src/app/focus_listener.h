// What goes on while the game is put away, comes back and ends.
#pragma once

#include "shell/survivor.h"

namespace game {

// Keeps the player's data safe before the system may end a game that is away.
class FocusListener : public Survivor<FocusListener> {
 public:
  // Begins to listen. Called once, when the first scene is about to be loaded.
  static void Init();

  // Grows each time the game is put away or comes back: an answer that was asked for before then comes too
  // late.
  static inline engine::PerRun<int> FocusCounter{0};
  // When the game came back last, in seconds of game time.
  static inline engine::PerRun<double> LastTimeFocused{0};

  // Remembers that a level is being played, and that it has ended. Who starts the game with that mark still
  // there gets back the life that a crash has cost. Stored in the database, so it can share a transaction
  // with the life.
  static void SetGamePlayCrash();
  static void ResetGamePlayCrash();
  // Called once at the start, before anything is shown.
  static void RestoreGamePlayCrash();

  void OnPause(bool paused) override;
  void OnQuit() override;

 private:
  void PutAway();
  void ComeBack();

  double _lastDateTime = 0;   // when it was put away last, in seconds since the start
  bool _levelIsOpen = false;  // a level waits for the player to come back
};

}  // namespace game
