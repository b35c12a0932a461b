#include "league/rank_rewards.h"

#include <algorithm>

#include "data/booster_catalogue.h"
#include "engine/record.h"

namespace game {
namespace {

// Not all that has a number can be won.
bool IsPrize(const Reward& reward) {
  const bool known = reward.Type == InventoryItemType::Coins || reward.Type == InventoryItemType::Life ||
                     std::ranges::count(BoosterKinds(), reward.Type, &BoosterKind::Type);
  return known && reward.Amount > 0;
}

}  // namespace

RankRewards::RankRewards(std::string_view text) {
  const engine::Value written = engine::Value::Parse(text);
  const engine::Value& rewards = written["rewards"];
  if (!rewards.IsList()) throw engine::ValueError("no list of rewards");
  for (const engine::Value& entry : rewards.Items()) {
    engine::Record record(entry, "rewards");
    int id = 0, amount = 0, rank = 0;
    record("id", id);
    record("amount", amount);
    record("rank", rank);
    const Reward reward{InventoryItemType(id), amount};
    if (IsPrize(reward)) _rewards.try_emplace(rank, reward);
  }
}

Reward RankRewards::Of(int rank) const {
  const auto found = _rewards.find(rank);
  return found == _rewards.end() ? Reward{} : found->second;
}

}  // namespace game
