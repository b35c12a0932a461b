// Components that cash mode adds to the map.
#pragma once

#include "map/map_coins_display.h"
#include "shell/persistent_singleton.h"

namespace game {

// Shows the player's balance. A tap opens the wallet.
class CashDisplay : public MapCoinsDisplay {
 public:
  void Describe(engine::Fields& fields) override;

 protected:
  int Amount() const override;
  std::string AmountText(int amount) const override;
};

// Shows the next level that pays money.
class NextRewardHintDisplay : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnStart() override;

  engine::Link<engine::Label> hintText;

 private:
  void Show();
};

// Polls the reward server for lives every ten seconds, starting when the map is first shown.
class CheakLiftForSever : public PersistentSingleton<CheakLiftForSever> {
 public:
  void OnStart() override;
};

}  // namespace game
