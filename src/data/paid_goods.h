// Records purchased goods until the game server has confirmed them.
#pragma once

#include <optional>
#include <string>

#include "data/reward.h"

namespace game {

// Purchased goods that the game server hasn't confirmed yet. If another device has changed the account, the
// server's balances can replace those of this device. The player then gets these goods again, because the
// store won't deliver them a second time.
struct PaidGoods {
  // Records purchased goods. Has to be called in the transaction that gives the goods to the player.
  static void Record(const Rewards& goods);
  // Called when the server has confirmed the goods in `sent`. Goods bought since then stay recorded.
  static void Confirm(const std::optional<std::string>& sent);

  // Returns the goods that the player keeps when switching to another account: all goods that the server
  // hasn't confirmed for the current account. A beginner also keeps goods that the store delivered before the
  // first order on this installation, because they were paid for with an earlier account.
  static Rewards FindTransferable(bool isBeginner);
  // Gives these goods to the current account.
  static void Transfer(const Rewards& goods);
  // Deletes the records when the player leaves the account. Call FindTransferable first to keep goods for the
  // next account.
  static void Clear();

  // Called before an order is sent to the store. Records the order, and throws if the disk is full, because
  // the purchased goods couldn't be stored either.
  static void RecordOrder();
};

}  // namespace game
