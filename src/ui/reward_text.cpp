#include "ui/reward_text.h"

#include "engine/fields.h"
#include "engine/format.h"
#include "engine/label.h"

namespace game {
namespace {
const engine::Register<RewardText> registered{"RewardText"};
}

void RewardText::Describe(engine::Fields& fields) { fields("TextFields", TextFields); }

void RewardText::SetRewardAmount(int amount) {
  Activate(true);
  const std::string text = engine::Format("{0:n0}", amount);
  for (auto& field : TextFields) field->SetText(text);
}

void RewardText::Activate(bool value) { Host().SetActive(value); }

}  // namespace game
