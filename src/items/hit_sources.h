// Who has hit a piece that covers several cells, so that one blow over all of them counts once.
#pragma once

#include <unordered_map>

#include "engine/object.h"

namespace game {

class SpecialItem;

class HitSources {
 public:
  // Notes a hit, and tells whether it is still the same blow as an earlier one: the special item struck
  // within the last second, or a booster or a rocket (none) within the last fifth of one.
  bool IsRepeated(SpecialItem* source);

 private:
  std::unordered_map<engine::Ref<SpecialItem>, double> _latestHits;  // in game time
};

}  // namespace game
