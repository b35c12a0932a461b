// The second step of rating the game, with the stars that were chosen in the first one.
#pragma once

#include <vector>

#include "dialogs/rate_us_dialog.h"
#include "engine/node.h"

namespace game {

// Only five stars open the store.
class RateUsForCash : public RateUsDialog {
 public:
  void Describe(engine::Fields& fields) override;
  // Shows that star, from 0, and all before it.
  void ChangeStarsStatus(int num);
  void OnRateClick() override { Rate(evaluateNum == 4); }

  using Stars = std::vector<engine::Link<engine::Node>>;
  static void Paint(const Stars& stars, int num);

  Stars stars;
  int evaluateNum = 0;
};

}  // namespace game
