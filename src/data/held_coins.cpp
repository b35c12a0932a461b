#include "data/held_coins.h"

#include <algorithm>

#include "data/inventory_helper.h"

namespace game {

HeldCoins::HeldCoins(int amount) : _amount(amount) { InventoryHelper::Instance()->DelayedCoins += amount; }

// The server's balances count as they are: then nothing is held back any more.
void HeldCoins::Land(int amount) {
  if (amount == 0) return;
  _amount -= amount;
  int& held = InventoryHelper::Instance()->DelayedCoins;
  held = std::max(0, held - amount);
}

}  // namespace game
