// What a player is given.
#pragma once

#include "data/held_coins.h"
#include "data/reward.h"

namespace game {

struct Gifts {
  // Puts all of them into the player's hands, in one transaction: lives fill up, unlimited lives run for so
  // many hours, anything else is added to its balance. The coins among them are to fly to the counter
  // (MapUIAnimationController), which waits for them.
  static HeldCoins Claim(const Rewards& rewards, bool syncNow = true);
};

}  // namespace game
