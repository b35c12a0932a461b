// Sends the commands that keep this device and the game server in sync.
#pragma once

#include "backend/command_list.h"
#include "engine/per_run.h"
#include "engine/retry_backoff.h"
#include "engine/routine.h"

namespace game {

class CommandManager {
 public:
  // Sends changes that the server doesn't have yet, and requests the state of events and the league. Called
  // when the map opens, for example. If the server's time is still unknown, sends a ping first. If the
  // account's progress is missing, requests only that.
  static void SendGameStartCommands();
  // Called when the player returns to the game.
  static void SendFocusInCommands();
  // Called when a won level has been stored.
  static void SendLevelWinCommands();
  // Called when the server's progress differs from this device's. Synchronises everything. If the server
  // keeps reporting a difference, the pause before the next synchronisation gets longer each time.
  static void StartFullSync();
  static bool IsSyncing() { return _fullSync->Running(); }
  // Called when the server has confirmed that this device is up to date, or has accepted a change. Resets the
  // pause before the next synchronisation.
  static void ResetSyncDelay() { _syncDelay->Reset(); }

 private:
  static void SendPing();
  static void AddSyncCommands(CommandList& commands);
  static void OnSyncCompleted(bool success, bool clientChosen);
  static engine::Routine FullSyncLater();

  // Whether GetInfoCommand was already sent with a ping, and whether the progress was already sent after a
  // win. SendGameStartCommands then doesn't send them again.
  static inline engine::PerRun<bool> _hasRequestedServerInfo{false}, _hasSentProgress{false};
  static inline engine::PerRun<engine::RoutineHandle> _fullSync;
  static inline engine::PerRun<engine::RetryBackoff> _syncDelay;
};

}  // namespace game
