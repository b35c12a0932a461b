#include "data/held_coins.h"

#include <algorithm>
#include <limits>

#include "data/inventory_helper.h"
#include "data/inventory_item_type.h"

namespace game {
namespace {

int CappedSum(int a, int b) {
  return int(std::min<int64_t>(int64_t{a} + b, std::numeric_limits<int>::max()));
}

}  // namespace

// Excludes the coins from the coin counter. If the player has already spent some of them, excludes at most
// the current balance.
HeldCoins::HeldCoins(int amount) : _amount(std::max(0, amount)), _inventory(InventoryHelper::Instance()) {
  const int balance = _inventory->GetItemAmount(InventoryItemType::Coins);
  _inventory->DelayedCoins = std::min(CappedSum(_inventory->DelayedCoins, _amount), balance);
}

void HeldCoins::Join(HeldCoins others) {
  if (!_inventory) _inventory = others._inventory;
  _amount = CappedSum(_amount, std::exchange(others._amount, 0));
}

// Reduces DelayedCoins, so that the coin counter goes up by `amount`. If a synchronisation with the server
// has reset DelayedCoins, the counter already includes these coins and stays the same.
void HeldCoins::Release(int amount) {
  _amount -= amount;
  if (_inventory) _inventory->DelayedCoins = std::max(0, _inventory->DelayedCoins - amount);
}

}  // namespace game
