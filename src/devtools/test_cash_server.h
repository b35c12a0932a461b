// A panel that asks the reward server for one thing at a time, for developers.
#pragma once

#include "engine/component.h"

namespace game {

// Asks for the player whose token stands in keys.json. What the server says of lives and money comes into the
// log; a new account becomes the one of this game. Shown by the template Tools/cash_bench.
struct TestCashServer : engine::Component {
  void Describe(engine::Fields& fields) override;
};

}  // namespace game
