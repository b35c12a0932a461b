// The second step of rating the game, with the stars that were chosen in the first one.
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
  // Shows that star, from 0, and all before it.
  void ChangeStarsStatus(int num);
  void OnRateClick() override { Rate(OpensStore()); }

  using Stars = std::vector<engine::Link<engine::Node>>;
  static void Paint(const Stars& stars, int num);

  Stars stars;
  engine::Link<engine::Label> Message;
  int evaluateNum = 0;

 private:
  bool OpensStore() const { return evaluateNum == 4; }  // only five stars do
};

}  // namespace game
