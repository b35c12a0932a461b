// What each place of a league or tournament earns.
#pragma once

#include <map>
#include <string_view>

#include "data/reward.h"

namespace game {

class RankRewards {
 public:
  // Reads {"rewards":[{"id":1,"amount":500,"rank":1}, …]}; a place gets the first one that names it. Without
  // a text nobody earns anything, and a row that makes no sense costs only itself.
  explicit RankRewards(std::string_view text = {});

  // What the places earn is known. A prize isn't claimed before: the text may be put right.
  bool IsReadable() const { return _isReadable; }
  bool Empty() const { return _rewards.empty(); }
  // Places count from 1; an item of type None where there is nothing to win.
  Reward Of(int rank) const;

  // Something that players can win, in an amount that nobody has mistyped. A kind that only newer versions
  // know lies in the inventory until the update.
  static bool IsPrize(const Reward& reward);

 private:
  void Read(std::string_view text);

  std::map<int, Reward> _rewards;
  bool _isReadable = true;
};

}  // namespace game
