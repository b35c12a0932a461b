// What the player has paid for, until the game server knows of it.
#pragma once

#include <optional>
#include <string>

#include "data/reward.h"
#include "engine/per_run.h"

namespace game {

// The server may put its balances in place of this device's, because the account has gone on elsewhere. Goods
// that it hasn't confirmed are given again then: the store was told that all is done.
struct PaidGoods {
  // Belongs into the transaction that gives them.
  static void Note(const Rewards& goods);
  // The server knows of all that the note said when it was sent. What was bought since then stays noted.
  static void Confirm(const std::optional<std::string>& sent);

  // The account is left: it keeps what it has got.
  static void Forget();

  // The store is asked for goods. Throws when that can't be stored: the goods couldn't, either.
  static void Order();
  // The store has handed them over without being asked.
  static void NoteLate(const Rewards& goods);
  // Those that it handed over to this account in this run though nothing was ordered since the game was
  // installed: the player paid for them with the account that he had before.
  static inline engine::PerRun<Rewards> Late;
};

}  // namespace game
