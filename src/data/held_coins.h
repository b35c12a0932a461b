// Coins that the player owns and hasn't seen arrive.
#pragma once

#include <utility>

#include "engine/object.h"

namespace game {

class InventoryHelper;

// So many coins of the balance are held back from the counter: they wait in a dialog, or are on their way.
// Whoever has this owns them, and hands them on to what lets them fly (MapUIAnimationController). When it
// goes, what is left of them counts at once. So nothing is missing on the counter, however a dialog ends.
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
  ~HeldCoins() { Land(_amount); }

  int Amount() const { return _amount; }
  // Takes those of another one, too.
  void Join(HeldCoins others);
  // So many of them have reached the counter.
  void Land(int amount);

 private:
  int _amount = 0;
  engine::Ref<InventoryHelper> _inventory;  // whose they are; the game may end first
};

}  // namespace game
