// What each place of a league or tournament earns.
#pragma once

#include <map>
#include <string_view>

#include "data/reward.h"

namespace game {

class RankRewards {
 public:
  // Earns nobody anything.
  RankRewards() = default;
  // Reads {"rewards":[{"id":1,"amount":500,"rank":1}, …]}; a place gets the first one that names it. Throws
  // engine::ValueError for any other text.
  explicit RankRewards(std::string_view text);

  bool Empty() const { return _rewards.empty(); }
  // Places count from 1; an item of type None where there is nothing to win.
  Reward Of(int rank) const;

 private:
  std::map<int, Reward> _rewards;
};

}  // namespace game
