#include "items/hit_sources.h"

#include "engine/loop.h"
#include "items/special_item.h"

namespace game {

bool HitSources::RecordAndCheckRepeat(SpecialItem* source) {
  const double now = engine::Loop::Instance()->Now();
  const auto [hit, isFirst] = _latestHits.try_emplace(source, now);
  const double latest = std::exchange(hit->second, now);
  return !isFirst && now < latest + (source ? 1.0 : 0.2);
}

}  // namespace game
