// Component that displays the amount of a reward.
#pragma once

#include <vector>

#include "engine/component.h"

namespace engine {
class Label;
}

namespace game {

// Shows the amount of a reward, in one or more labels.
class RewardText : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;

  // Shows the amount in the number format of the player's language, for example "12,500".
  void SetRewardAmount(int amount);
  void Activate(bool value);

  std::vector<engine::Link<engine::Label>> TextFields;
};

}  // namespace game
