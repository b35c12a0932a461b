// Who analytics events come from.
#pragma once

namespace game {

struct LumoAnalytics {
  // The player was away for long: what follows counts as another session.
  static void UpdateSessionId() {}
};

}  // namespace game
