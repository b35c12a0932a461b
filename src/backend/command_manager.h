// What the game server is told and asked, in lists of commands.
#pragma once

namespace game {

struct CommandManager {
  // The player came to the map.
  static void SendGameStartCommands() {}
  // The player is back in the game.
  static void SendFocusInCommands() {}
};

}  // namespace game
