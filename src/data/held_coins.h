// Coins that the player owns and hasn't seen arrive.
#pragma once

#include <utility>

namespace game {

// So many coins of the balance are held back from the counter: they wait in a dialog, or are on their way.
// Whoever has this owns them, and hands them on to what lets them fly (MapUIAnimationController). When it
// goes, what is left of them counts at once. So nothing is missing on the counter, however a dialog ends.
class HeldCoins {
 public:
  HeldCoins() = default;
  explicit HeldCoins(int amount);
  HeldCoins(HeldCoins&& other) noexcept : _amount(std::exchange(other._amount, 0)) {}
  HeldCoins& operator=(HeldCoins&& other) noexcept {
    std::swap(_amount, other._amount);
    return *this;
  }
  ~HeldCoins() { Land(_amount); }

  int Amount() const { return _amount; }
  // Takes those of another one, too.
  void Join(HeldCoins others) { _amount += std::exchange(others._amount, 0); }
  // So many of them have reached the counter.
  void Land(int amount);

 private:
  int _amount = 0;
};

}  // namespace game
