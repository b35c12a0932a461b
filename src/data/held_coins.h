// Coins that the player owns, but that the coin counter doesn't show yet.
#pragma once

#include <utility>

#include "engine/object.h"

namespace game {

class InventoryHelper;

// Coins that the coin counter mustn't show yet, because they are still in a dialog or flying. The owner
// passes this object on to MapUIAnimationController, which shows the flight. The destructor releases the
// remaining coins, so the counter is correct no matter how a dialog ends.
class HeldCoins {
 public:
  HeldCoins() = default;
  explicit HeldCoins(int amount);
  HeldCoins(HeldCoins&& other) noexcept { *this = std::move(other); }
  HeldCoins& operator=(HeldCoins&& other) noexcept {
    std::swap(_amount, other._amount);
    std::swap(_inventory, other._inventory);
    return *this;
  }
  ~HeldCoins() { Release(_amount); }

  int Amount() const { return _amount; }
  // Takes over the coins held by `others`.
  void Join(HeldCoins others);
  // Called when `amount` coins have reached the coin counter.
  void Release(int amount);

 private:
  int _amount = 0;
  engine::Ref<InventoryHelper> _inventory;  // owner of the balance; null if the run has ended
};

}  // namespace game
