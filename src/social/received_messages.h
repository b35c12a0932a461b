// Messages of the teams server that have given the player something already.
#pragma once

#include <string_view>

#include "data/held_coins.h"

namespace game {

// The server sends a message once more when it doesn't know whether it has arrived, also after a restart of
// the game.
struct ReceivedMessages {
  enum Kind : char { Life = 'L', Prize = 'P', Thanks = 'T' };  // each has ids of its own

  // False for one that is there. A message without an id can't be told from others: it counts as new. Add it
  // in the transaction that gives the player what it brings.
  static bool Add(Kind kind, std::string_view id);
  // Does both for coins; none for a message that is there.
  static HeldCoins ClaimCoins(Kind kind, std::string_view id, int amount);
};

}  // namespace game
