// Decides once in each run whether the player is in cash mode. There is no reward server yet: nobody is.
#pragma once

#include <functional>

#include "engine/per_run.h"

namespace game {

struct CashUserService {
  // One of them is called with the decision.
  static inline engine::PerRun<std::function<void()>> OnOrganic, OnNonOrganic;
  static void StartEstimateCash() { (*OnOrganic)(); }
};

}  // namespace game
