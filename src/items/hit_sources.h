// Records the hits on a piece that covers several cells, so that each explosion counts only once.
#pragma once

#include <unordered_map>

#include "engine/object.h"

namespace game {

class SpecialItem;

class HitSources {
 public:
  // Records a hit. Returns true if the same special item has already hit the piece within the last second.
  // For boosters and fireworks rockets, `source` is null, and the limit is 0.2 seconds.
  bool RecordAndCheckRepeat(SpecialItem* source);

 private:
  std::unordered_map<engine::Ref<SpecialItem>, double> _latestHits;  // in game time
};

}  // namespace game
