// How the player has done in the end.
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

// The place, and the prize or the words that there is none.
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
