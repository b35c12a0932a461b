// What the map has besides in cash mode.
#pragma once

#include "map/map_coins_display.h"
#include "shell/survivor.h"

namespace game {

// The player's money, in cents. It opens the wallet.
class CashDisplay : public MapCoinsDisplay {
 public:
  void Describe(engine::Fields& fields) override;

 protected:
  int Amount() const override;
  std::string Words(int amount) const override;
};

// Tells which level brings money next.
class NextRewardHintDisplay : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnStart() override;

  engine::Link<engine::Label> hintText;

 private:
  void Show();
};

// Asks the reward server every ten seconds how the lives stand, from the first map on.
class CheakLiftForSever : public Survivor<CheakLiftForSever> {
 public:
  void OnStart() override;
};

}  // namespace game
