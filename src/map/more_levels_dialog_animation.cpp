#include "map/more_levels_dialog_animation.h"

#include "data/server_info_data_helper.h"
#include "league/champions_league_helper.h"
#include "levels/level_record.h"
#include "social/friends/login_utils.h"
#include "ui/dialog_manager.h"
#include "ui/generic_message_dialog.h"

namespace game {

void MoreLevelsDialogAnimation::Process(bool, bool, Completion onComplete) {
  if (_highestLevel < HighestPlayableLevel() || WasShown || LoginUtils::HasPendingResult() ||
      ChampionsLeagueHelper::IsAvailable())
    return onComplete(false);
  WasShown = true;
  const bool areMoreLevelsAvailable = _highestLevel < ServerInfoDataHelper::Instance()->MaxLevel;
  auto* dialog = DialogManager::Instance()->ShowDialog<GenericMessageDialog>(
      areMoreLevelsAvailable ? "NewLevelsDialog" : "MoreLevelsDialog");
  // If the dialog can't open, `onComplete` is destroyed, which also ends this step (see Completion).
  if (dialog) dialog->ActionToPerformOnClose = EnableTaps(onComplete);
}

}  // namespace game
