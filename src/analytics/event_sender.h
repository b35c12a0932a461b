// The queue of analytics events. Nothing is sent as long as no analytics service is connected.
#pragma once

namespace game {

struct EventSender {
  // Sends what waits, and ends.
  static void Dispose() {}
};

}  // namespace game
