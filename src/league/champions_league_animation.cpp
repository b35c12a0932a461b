#include "league/champions_league_animation.h"

#include "backend/network_helper.h"
#include "league/champions_league_helper.h"
#include "league/cl_enterence_dialog.h"
#include "league/cl_rewards_dialog.h"
#include "ui/dialog_manager.h"

namespace game {

bool ChampionsLeagueAnimation::WillProcess() const {
  if (CLEnterenceDialog::IsOpen()) return false;
  return ChampionsLeagueHelper::CanJoinChampionsLeague() || ChampionsLeagueHelper::CanClaimRewards();
}

void ChampionsLeagueAnimation::Process(bool wasSomethingShown, bool willMoreBeShown, Completion onComplete) {
  DialogManager* dialogs = DialogManager::Instance();
  const DialogOptions options{.ShowAfterActiveIsClosed = _showAfterActiveDialogIsClosed};
  if (ChampionsLeagueHelper::CanJoinChampionsLeague() && !CLEnterenceDialog::IsOpen()) {
    if (auto* entrance = dialogs->ShowDialog<CLEnterenceDialog>("CLEnterenceDialog", options))
      return entrance->PrepareDialog(EnableTaps(std::move(onComplete)));
  }
  const bool canClaim = ChampionsLeagueHelper::CanClaimRewards() && NetworkHelper::IsThereConnection();
  if (canClaim && !EventRewardsDialog::IsOpen()) {
    if (auto* rewards = dialogs->ShowDialog<CLRewardsDialog>("CLRewardsDialog", options))
      return rewards->PrepareDialog(EnableTaps(std::move(onComplete)), willMoreBeShown);
  }
  onComplete(false);
}

}  // namespace game
