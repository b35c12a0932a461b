// Records which gifts from the teams server the player has already received.
#pragma once

#include <string_view>

#include "data/held_coins.h"

namespace game {

// Makes sure that the player gets the lives or coins in a message only once. The server resends a message,
// even after a restart of the game, if it doesn't know whether the message has arrived.
struct ReceivedMessages {
  enum Kind : char { Life = 'L', Prize = 'P', HelpReward = 'T' };  // ids are unique only within a kind

  // Records a message. Returns false if it was recorded before. A message without an id always counts as new.
  // Call this in the same transaction that gives the player the life or the coins.
  [[nodiscard]] static bool Add(Kind kind, std::string_view id);
  // Records a message and gives the player its coins. Returns no coins if the message was recorded before.
  static HeldCoins ClaimCoins(Kind kind, std::string_view id, int amount);
};

}  // namespace game
