// Prizes for the places in a league or tournament.
#pragma once

#include <map>
#include <string_view>

#include "data/reward.h"

namespace game {

class RankRewards {
 public:
  // Reads {"rewards":[{"id":1,"amount":500,"rank":1}, …]}. If a place has several prizes, the first one
  // counts. An empty string means that there are no prizes. Invalid rows are left out.
  explicit RankRewards(std::string_view text = {});

  // Whether the prizes are known. If the server has sent invalid prizes, players can't claim any yet, because
  // the server may still correct them.
  bool IsValid() const { return _isValid; }
  bool Empty() const { return _rewards.empty(); }
  // Returns the prize for a place, counted from 1. If there is none, its type is None.
  Reward ForRank(int rank) const;

  // Returns whether this is an item that players can win, in a plausible amount. Items that this version
  // doesn't know are allowed: they stay in the inventory until the game is updated.
  static bool IsValidPrize(const Reward& reward);

 private:
  void Read(std::string_view text);

  std::map<int, Reward> _rewards;
  bool _isValid = true;
};

}  // namespace game
