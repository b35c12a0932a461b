// Updates the game after the game server has replaced this device's progress or deleted the player.
#pragma once

namespace game {

struct GameReloader {
  // Called after a synchronisation. Reloads the map if the server's progress was chosen over this device's.
  static void ReloadMapIfNeeded(bool success, bool clientChosen);
  // Reloads the map as soon as the scene can be changed. If the player is waiting for a request behind the
  // loading screen, they see its result first. A level in progress ends without costing a life or crowns.
  static void ReloadMap();
  // Whether the map is open but shows an old level, because a synchronisation has changed the progress since
  // the map was loaded.
  static bool IsMapOutdated();
  // Called when the server has deleted the player. Wipes all data except guest accounts, and restarts the
  // game like a new installation.
  static void WipeAndRestart();
};

}  // namespace game
