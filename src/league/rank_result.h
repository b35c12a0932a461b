// The player's final place and prize.
#pragma once

#include <string>

#include "data/reward.h"
#include "engine/component.h"
#include "engine/node.h"
#include "engine/object.h"

namespace engine {
class Label;
}

namespace game {

class RewardCell;

// Shows the player's final place, and either the prize or a message that there is no prize.
class RankResult : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void Show(int rank, Reward prize);

  engine::Link<engine::Label> RankText;
  std::string Pattern = "# {0}";
  engine::Link<RewardCell> Prize;
  engine::Link<engine::Node> NoRewardText;
};

}  // namespace game
