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

  // What the store handed over to this account in this run without being asked. Who has installed the game
  // anew paid for it with the account that he had before.
  static inline engine::PerRun<Rewards> Late;
};

}  // namespace game
