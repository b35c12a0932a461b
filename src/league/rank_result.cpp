#include "league/rank_result.h"

#include "data/inventory_item_type.h"
#include "engine/fields.h"
#include "engine/format.h"
#include "engine/label.h"
#include "ui/reward_cell.h"

namespace game {
namespace {
const engine::Register<RankResult> registered{"RankResult"};
}

void RankResult::Describe(engine::Fields& fields) {
  fields("RankText", RankText);
  fields("Pattern", Pattern);
  fields("Prize", Prize);
  fields("NoRewardText", NoRewardText);
}

void RankResult::Show(int rank, Reward prize) {
  const bool wins = prize.Type != InventoryItemType::None;
  RankText->SetText(engine::Format(Pattern, rank));
  NoRewardText->SetActive(!wins);
  Prize->Host().SetActive(wins);
  if (wins) Prize->Show(prize, rank);
}

}  // namespace game
