// For developers: a panel that sends single requests to the reward server.
#pragma once

#include "engine/component.h"

namespace game {

// Sends requests with the test token from keys.json, and logs the responses about lives and money. If the
// server creates a new account, the game continues with it. Used by the template Tools/cash_bench.
struct TestCashServer : engine::Component {
  void Describe(engine::Fields& fields) override;
};

}  // namespace game
