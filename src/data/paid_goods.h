// Records purchased goods until the game server has confirmed them.
#pragma once

#include "data/reward.h"

namespace game {

// Purchased goods that the game server hasn't confirmed yet. If another device has changed the account, the
// server's balances can replace those of this device. The player then gets these goods again, because the
// store won't deliver them a second time.
struct PaidGoods {
  // Records purchased goods. Has to be called in the transaction that gives the goods to the player.
  static void Record(const Rewards& goods);
  // Returns the recorded goods.
  static Rewards Unconfirmed();
  // Called when the server has confirmed the goods in `sent`, the result of Unconfirmed when the request was
  // sent. Goods bought since then stay recorded.
  static void Confirm(const Rewards& sent);

  // Returns the purchased goods that the player keeps when switching to another account. These are the goods
  // that the server hasn't confirmed yet. Beginners also keep goods that the store delivered before the first
  // order on this installation. Such goods were probably ordered with an earlier account, before the game was
  // reinstalled.
  static Rewards FindTransferable(bool isBeginner);
  // Gives the goods from FindTransferable to the current account.
  static void Transfer(const Rewards& goods);
  // Deletes the records of purchased goods, but not those of orders. Called when the account's data is
  // deleted from this device. To keep goods for the next account, call FindTransferable first.
  static void Clear();

  // Records an order. Has to be called before the order is sent to the store. Throws if the disk is full, so
  // that players don't pay for goods that can't be stored.
  static void RecordOrder();
};

}  // namespace game
