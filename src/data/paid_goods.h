// Records purchased goods until the game server has confirmed them.
#pragma once

#include <optional>
#include <string>

#include "data/reward.h"

namespace game {

// If another device has changed the account, the server's balances can replace this device's. Unconfirmed
// goods are then given to the player again, because the store considers the purchase finished.
struct PaidGoods {
  // Records goods. Has to be called in the transaction that gives them to the player.
  static void Record(const Rewards& goods);
  // Called when the server has confirmed the goods in `sent`. Goods bought since then stay recorded.
  static void Confirm(const std::optional<std::string>& sent);

  // Returns the goods that the player keeps when switching to another account: all goods that the server
  // hasn't confirmed for the current account. A beginner also keeps goods that the store has delivered
  // although nothing was ordered since the installation, because they were paid for with the previous
  // account.
  static Rewards FindTransferable(bool isBeginner);
  // Gives these goods to the current account.
  static void Transfer(const Rewards& goods);
  // Called when the player leaves the account. Deletes the records, as the account keeps what it has
  // received.
  static void Clear();

  // Records that something is being ordered from the store. Throws if the disk is full, as the goods couldn't
  // be stored either.
  static void RecordOrder();
};

}  // namespace game
