// Asks how the player likes the game.
#pragma once

#include <functional>

#include "cash/rate_us_for_cash.h"

namespace game {

// A star leads on to RateUsForCash.
class RateUsForCashOne : public SimpleDialog {
 public:
  void Describe(engine::Fields& fields) override;
  void OnDialogClosed() override;
  // The player has chosen that star, from 0.
  void ChangeStarsStatus(int num);

  RateUsForCash::Stars stars;
  // Runs when both steps are closed, or this one without a choice.
  std::function<void()> OnClose;
};

}  // namespace game
