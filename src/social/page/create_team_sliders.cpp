#include "social/page/create_team_sliders.h"

#include <algorithm>

#include "engine/fields.h"
#include "engine/format.h"
#include "engine/label.h"
#include "engine/texts.h"
#include "social/user_module.h"
#include "ui/toast_manager.h"

namespace game {
namespace {

const engine::Register<CreateTeamLevelSlider> level{"CreateTeamLevelSlider"};
const engine::Register<CreateTeamTypeSlider> type{"CreateTeamTypeSlider"};

constexpr int RequiredLevelStep = 50;

}  // namespace

void CreateTeamLevelSlider::Describe(engine::Fields& fields) {
  fields("LevelText", LevelText);
  fields.Action("IncreaseLevelUp", [this] { IncreaseLevelUp(); });
  fields.Action("DecreaseLevelUp", [this] { DecreaseLevelUp(); });
}

void CreateTeamLevelSlider::Force(int level) {
  _level = level;
  LevelText->SetText(std::to_string(level));
}

void CreateTeamLevelSlider::IncreaseLevelUp() {
  const int next = _level + RequiredLevelStep, own = UserModule::SocialLevel();
  if (next <= own) return Force(next);
  Force(own / RequiredLevelStep * RequiredLevelStep);
  ToastManager::ShowErrorMessage(
      engine::Format(engine::Term("Error_LevelLimit"), _level + RequiredLevelStep));
}

void CreateTeamLevelSlider::DecreaseLevelUp() { Force(std::max(_level - RequiredLevelStep, 0)); }

void CreateTeamTypeSlider::Describe(engine::Fields& fields) {
  fields("TypeText", TypeText);
  fields.Action("Switch", [this] { Switch(); });
}

void CreateTeamTypeSlider::Force(bool isClosed) {
  _isClosed = isClosed;
  TypeText->SetTerm(isClosed ? "Closed" : "OpenNoun");
}

}  // namespace game
