#include "map/level_button.h"

#include <algorithm>

#include "dialogs/level_title.h"
#include "engine/animator.h"
#include "engine/effect.h"
#include "engine/fields.h"
#include "engine/label.h"
#include "engine/texts.h"
#include "levels/level_record.h"
#include "map/crown_display.h"
#include "map/map_manager.h"
#include "ui/dialog_manager.h"

namespace game {
namespace {

const engine::Register<LevelButton> registered{"LevelButton"};

// Animations of the crowns, indexed by the number of crowns that the player had before the last level.
constexpr const char* CrownAnimations[] = {
    "LevelButtonCrownStage1Animation", "LevelButtonCrownStage2Animation", "LevelButtonCrownStage2Animation",
    "LevelButtonCrownStage3Animation"};

}  // namespace

void LevelButton::Describe(engine::Fields& fields) {
  fields("LevelButtonText", LevelButtonText);
  fields("CurrentAnimator", CurrentAnimator);
  fields("CurrentCrownAnimator", CurrentCrownAnimator);
  fields("CurrentParticle", CurrentParticle);
  fields("CrownDisplay", CrownDisplay);
  fields.Action("OnLevelButtonClick", [this] { OnLevelButtonClick(); });
}

void LevelButton::PrepareButton(int levelNo, MapManager& mapManager) {
  _levelNo = levelNo;
  _mapManager = mapManager;
}

void LevelButton::UpdateLevelButton(bool includesLastWin) {
  UpdateLevelButtonText(includesLastWin);
  UpdateCrownStage(includesLastWin);
}

void LevelButton::UpdateLevelButtonText(bool includesLastWin) {
  LevelButtonText->SetText(GetButtonText(includesLastWin ? _levelNo : _levelNo - 1));
}

void LevelButton::UpdateCrownStage(bool includesLastWin) {
  CrownDisplay->PrepareCrown(includesLastWin ? game::CrownDisplay::GetCrownStage()
                                             : game::CrownDisplay::GetPreviousCrownStage());
}

std::string LevelButton::GetButtonText(int level) const {
  return level > HighestPlayableLevel() ? engine::Term("Page_Map_AllWonButton") : LevelTitle(level);
}

void LevelButton::PlayButtonAnimation() {
  CurrentAnimator->Play("LevelButtonUnlockAnimation");
  if (game::CrownDisplay::GetCrownStage() == 0) return;
  const int previousCrowns = game::CrownDisplay::GetPreviousCrownStage();
  CurrentCrownAnimator->Play(CrownAnimations[std::clamp(previousCrowns, 0, 3)]);
}

void LevelButton::OnLevelButtonClick() {
  if (_levelNo <= HighestPlayableLevel())
    _mapManager->OnLevelStopClick(_levelNo);
  else
    DialogManager::Instance()->ShowDialog("MoreLevelsDialog");
}

}  // namespace game
