// Second step of rating the game: shows the stars that were chosen in the first step.
#pragma once

#include <vector>

#include "dialogs/rate_us_dialog.h"
#include "engine/node.h"

namespace engine {
class Label;
}

namespace game {

class RateUsForCash : public RateUsDialog {
 public:
  void Describe(engine::Fields& fields) override;
  // Shows the player's rating. `num`: 0 for one star, 4 for five stars.
  void ChangeStarsStatus(int num);
  void OnRateClick() override { RateAndClose(ShouldOpenStore()); }

  using Stars = std::vector<engine::Link<engine::Node>>;
  static void Paint(const Stars& stars, int num);

  Stars stars;
  engine::Link<engine::Label> Message;
  int evaluateNum = 0;

 private:
  bool ShouldOpenStore() const { return evaluateNum == 4; }  // only with five stars
};

}  // namespace game
