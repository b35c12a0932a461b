// Purchases.
#pragma once

#include "engine/per_run.h"

namespace game {

struct TessaryBillingHelper {
  // One waits for its result.
  static inline engine::PerRun<bool> PurchaseInProgress{false};
  // An earlier one has arrived while nobody waited for it; the map tells the player.
  static inline engine::PerRun<bool> RetryAppliedWithoutAnyAction{false};
};

}  // namespace game
