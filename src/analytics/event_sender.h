// The queue of analytics events. Nothing is sent as long as no analytics service is connected.
#pragma once

#include <string>

namespace game {

struct EventSender {
  // A level begins, entered in that way (LevelBuilder::LevelStartType).
  static void SendLevelStartEvent(int levelNo, const std::string& startType, const std::string& levelName) {}
  // Sends what waits, and ends.
  static void Dispose() {}
};

}  // namespace game
