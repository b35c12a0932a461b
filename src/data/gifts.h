// Gives rewards to the player.
#pragma once

#include "data/held_coins.h"
#include "data/reward.h"

namespace game {

struct Gifts {
  // Gives all rewards to the player in one transaction. Life refills all lives, whatever its amount. The
  // amount of UnlimitedLife is in hours. The counter doesn't show new coins until they have flown to it (see
  // MapUIAnimationController).
  static HeldCoins Claim(const Rewards& rewards, bool syncNow = true);
};

}  // namespace game
