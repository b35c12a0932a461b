#include "league/cl_stage_button.h"

#include "league/champions_league_helper.h"
#include "league/cl_prelevel_dialog.h"
#include "ui/dialog_manager.h"

namespace game {
namespace {
const engine::Register<CLStageButton> registered{"CLStageButton"};
}

std::string CLStageButton::GetButtonText(int level) const {
  return ChampionsLeagueHelper::GetStageStringWithLevel(level);
}

void CLStageButton::OnLevelButtonClick() {
  if (DialogManager::AreThereActiveDialogs()) return;
  if (auto* dialog = DialogManager::Instance()->ShowDialog<CLPrelevelDialog>("CLPrelevelDialog"))
    dialog->SetContent(ChampionsLeagueHelper::Level());
}

}  // namespace game
