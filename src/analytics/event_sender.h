// The queue of analytics events. Nothing is sent as long as no analytics service is connected.
#pragma once

#include <string>

namespace game {

struct EventSender {
  // A level begins, entered in that way (LevelBuilder::LevelStartType).
  static void SendLevelStartEvent(int levelNo, const std::string& startType, const std::string& levelName) {}
  // A special item or booster of the player's own was used.
  static void SendBoosterUse(const std::string& name) {}
  // Sends what waits, and ends.
  static void Dispose() {}
};

}  // namespace game
