#include "league/rank_rewards.h"

#include <algorithm>

#include "data/booster_catalogue.h"
#include "engine/fields.h"
#include "engine/value.h"
#include "shell/log_manager.h"

namespace game {
namespace {
constexpr int MaxPrizeAmount = 100'000;
}

bool RankRewards::IsValidPrize(const Reward& reward) {
  const bool canBeWon = reward.Type == InventoryItemType::Coins || reward.Type == InventoryItemType::Life ||
                        std::ranges::count(BoosterKinds(), reward.Type, &BoosterKind::Type) ||
                        IsFromNewerVersion(reward.Type);
  return canBeWon && reward.Amount > 0 && reward.Amount <= MaxPrizeAmount;
}

RankRewards::RankRewards(std::string_view text) {
  if (text.empty()) return;
  try {
    Read(text);
  } catch (const engine::ValueError& error) {
    _isValid = false;
    LogManager::Warning(LogTags::Events, "Error parsing Rewards Error:{0}", error.what());
  }
}

void RankRewards::Read(std::string_view text) {
  const engine::Value written = engine::Value::Parse(text);
  const engine::Value& rows = written["rewards"];
  if (!rows.IsList()) throw engine::ValueError("the rewards are not a list");
  for (const engine::Value& row : rows.Items()) {
    int id = 0, amount = 0, rank = 0;
    const bool isComplete = engine::ReadField(row["id"], id) && engine::ReadField(row["amount"], amount) &&
                            engine::ReadField(row["rank"], rank);
    const Reward reward{InventoryItemType(id), amount};
    if (isComplete && IsValidPrize(reward)) _rewards.try_emplace(rank, reward);
  }
  if (_rewards.empty() && rows.Size() > 0) throw engine::ValueError("no valid rewards");
}

Reward RankRewards::ForRank(int rank) const {
  const auto found = _rewards.find(rank);
  return found == _rewards.end() ? Reward{} : found->second;
}

}  // namespace game
