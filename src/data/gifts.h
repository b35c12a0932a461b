// Gives rewards to the player.
#pragma once

#include "data/held_coins.h"
#include "data/reward.h"

namespace game {

struct Gifts {
  // Gives all rewards to the player in one transaction. A reward of type Life refills all lives; its amount
  // is ignored. For UnlimitedLife, the amount is in hours. The coin counter doesn't include new coins until
  // they have flown to it (see MapUIAnimationController).
  static HeldCoins Claim(const Rewards& rewards, bool syncNow = true);
};

}  // namespace game
