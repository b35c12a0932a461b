// What a player is given.
#pragma once

#include "data/reward.h"

namespace game {

struct Gifts {
  // Puts all of them into the player's hands, in one transaction: lives fill up, unlimited lives run for so
  // many hours, anything else is added to its balance. Gives the number of coins; they are to fly to the
  // counter, which waits for them (MapUIAnimationController).
  static int Claim(const Rewards& rewards, bool syncNow = true);
};

}  // namespace game
