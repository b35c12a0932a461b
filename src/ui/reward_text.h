// How much somebody has won.
#pragma once

#include <vector>

#include "engine/component.h"

namespace engine {
class Label;
}

namespace game {

// Several texts that lie over each other and show the same number.
class RewardText : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;

  // Shows it, as players write numbers in their language: "12,500".
  void SetRewardAmount(int amount);
  void Activate(bool value);

  std::vector<engine::Link<engine::Label>> TextFields;
};

}  // namespace game
