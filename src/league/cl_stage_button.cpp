#include "league/cl_stage_button.h"

#include "dialogs/prelevel_dialog.h"
#include "league/champions_league_helper.h"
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
  using League = ChampionsLeagueHelper;
  if (auto* dialog = DialogManager::Instance()->ShowDialog<PrelevelDialog>("CLPrelevelDialog"))
    dialog->SetContent(
        {.LevelNo = League::Level(), .LeagueStage = League::LevelNo(), .ExtraMoves = League::MoveCount()});
}

}  // namespace game
