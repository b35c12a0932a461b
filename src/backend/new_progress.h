// What the player sees when the game server has put other progress in place of this device's.
#pragma once

namespace game {

struct NewProgress {
  // After a synchronisation: unless this device's progress goes on, the map opens anew.
  static void ReloadMapIfNeeded(bool success, bool clientChosen);
  // The map opens anew as soon as nothing stands in the way. A level that is being played ends without
  // costing a life or crowns.
  static void Show();
  // The server has deleted the player: forgets everything and begins like a new installation.
  static void Wipe();
};

}  // namespace game
