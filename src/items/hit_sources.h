// Records the hits on a piece that covers several cells, so that an explosion that hits several of them
// counts only once.
#pragma once

#include <unordered_map>

#include "engine/object.h"

namespace game {

class SpecialItem;

class HitSources {
 public:
  // Records a hit and returns whether it repeats an earlier one: the same special item has hit the piece
  // within the last second, or a booster or fireworks rocket (null) within the last 0.2 seconds.
  bool RecordAndCheckRepeat(SpecialItem* source);

 private:
  std::unordered_map<engine::Ref<SpecialItem>, double> _latestHits;  // in game time
};

}  // namespace game
