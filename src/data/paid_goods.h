// What the player has paid for, until the game server knows of it.
#pragma once

#include <optional>
#include <string>

#include "data/reward.h"

namespace game {

// The server may put its balances in place of this device's, because the account has gone on elsewhere. Goods
// that it hasn't confirmed are given again then: the store was told that all is done.
struct PaidGoods {
  // Belongs into the transaction that gives them.
  static void Note(const Rewards& goods);
  // The server knows of all that the note said when it was sent. What was bought since then stays noted.
  static void Confirm(const std::optional<std::string>& sent);

  // What the player takes along to another account: all that the server hasn't confirmed for this one. A
  // beginner also takes what the store handed over though nothing was ordered since the game was installed:
  // he paid for it with the account that he had before.
  static Rewards ToTakeAlong(bool isBeginner);
  // Gives it to the account that plays now.
  static void TakeAlong(const Rewards& goods);
  // The account is left: it keeps what it has got.
  static void Forget();

  // The store is asked for goods. Throws when that can't be stored: the goods couldn't, either.
  static void Order();
};

}  // namespace game
