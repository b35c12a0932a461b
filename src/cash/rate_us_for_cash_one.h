// First step of rating the game: asks how many stars the player gives it.
#pragma once

#include <functional>

#include "cash/rate_us_for_cash.h"

namespace game {

// Asks the player to rate the game with one to five stars. A tap on a star opens RateUsForCash.
class RateUsForCashOne : public SimpleDialog {
 public:
  void Describe(engine::Fields& fields) override;
  void OnDialogClosed() override;
  // Called when the player has tapped star `num`, counted from 0.
  void ChangeStarsStatus(int num);

  RateUsForCash::Stars stars;
  // Called when this dialog closes. After a tap on a star, called only when the next dialog (RateUsForCash)
  // closes.
  std::function<void()> OnClose;
};

}  // namespace game
