// The lists that keep the game server up to date without anybody asking for it.
#pragma once

#include "backend/command_list.h"
#include "engine/growing_pause.h"
#include "engine/per_run.h"
#include "engine/routine.h"

namespace game {

class CommandManager {
 public:
  // The map opens, or the server has just confirmed that it agrees with this device: all that the server
  // doesn't have, and what it knows of events and the league. Before the server told its time, only a ping,
  // after which this is called again; before it has told the account's progress, only the question for that.
  static void SendGameStartCommands();
  // The player is back in the game.
  static void SendFocusInCommands();
  // A level was won, and the win is stored.
  static void SendLevelWinCommands();
  // The server says that it differs from this device: both exchange everything. Where it goes on to say so,
  // the next exchange waits longer each time.
  static void Settle();
  static bool IsSettling() { return _settling->Running(); }
  // The server says that both have the same, or has taken a change.
  static void HasSettled() { _settlePause->Forget(); }

 private:
  static void SendPing();
  static void AddSyncCommands(CommandList& commands);
  static void GoOn(bool success, bool clientChosen);
  static engine::Routine SettleOnce();

  // What a list before this one has asked or told already.
  static inline engine::PerRun<bool> _isServerInfoCalledWithPing{false}, _isLevelWinCommandsCalled{false};
  static inline engine::PerRun<engine::RoutineHandle> _settling;
  static inline engine::PerRun<engine::GrowingPause> _settlePause;
};

}  // namespace game
