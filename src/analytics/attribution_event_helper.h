// Tells the attribution service how far players get. There is none as long as none is connected.
#pragma once

namespace game {

struct AttributionEventHelper {
  // A level was won for the first time.
  static void SendLevelEndEvent(int levelNo) {}
};

}  // namespace game
