// Purchases.
#pragma once

#include "engine/per_run.h"

namespace game {

struct TessaryBillingHelper {
  // One waits for its result.
  static inline engine::PerRun<bool> PurchaseInProgress{false};
};

}  // namespace game
