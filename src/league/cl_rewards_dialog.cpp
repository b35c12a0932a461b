#include "league/cl_rewards_dialog.h"

#include "analytics/event_sender.h"
#include "backend/backend_caller.h"
#include "data/inventory_item_type.h"
#include "engine/fields.h"
#include "engine/label.h"
#include "league/champions_league_helper.h"
#include "league/cl_commands.h"
#include "league/player_ranking.h"
#include "league/rank_result.h"
#include "ui/toast_manager.h"

namespace game {
namespace {
const engine::Register<CLRewardsDialog> registered{"CLRewardsDialog"};
constexpr float LoadingIndicatorDelay = 0.5f;  // seconds
}  // namespace

void CLRewardsDialog::Describe(engine::Fields& fields) {
  EventRewardsDialog::Describe(fields);
  fields("Ranking", Ranking);
  fields("Result", Result);
  fields("CloseButton", CloseButton);
}

void CLRewardsDialog::OnStart() {
  _isDialogReady = true;
  ShowRanking();
  if (!ChampionsLeagueHelper::Leaderboard().empty()) return;
  BackendCaller::Send<CLGetLeaderboardCommand>([dialog = engine::Ref(this)](const auto* response) {
    if (!response || !response->leaderboard) return;
    ChampionsLeagueHelper::Instance()->UpdateLeaderboardFromDialog(*response->leaderboard);
    if (dialog) dialog->ShowRanking();
  });
}

void CLRewardsDialog::ShowRanking() {
  const Reward prize = Prize();
  Result->Show(ChampionsLeagueHelper::Rank(), prize);
  if (prize.Type == InventoryItemType::None) ButtonText->SetTerm("Continue");
  Ranking->Show(ChampionsLeagueHelper::Ranking());
  Ranking->ScrollToOwnRow();
}

// Whether the prize can still be claimed. A late response to an earlier claim may have paid it already.
bool CLRewardsDialog::ShouldClaim() const { return ChampionsLeagueHelper::CanClaimRewards(); }

Reward CLRewardsDialog::Prize() const {
  return ChampionsLeagueHelper::GetRewards().ForRank(ChampionsLeagueHelper::Rank());
}

void CLRewardsDialog::RequestPrize(std::function<void(bool)> onResponse) {
  ChampionsLeagueHelper::Instance()->ClaimRewards([onResponse, prize = Prize()](bool success) {
    onResponse(success);
    if (success) EventSender::SendCLRewardClaimEvent({prize});
  });
}

// Lets the player close the dialog. The map will offer the prize again.
void CLRewardsDialog::OnClaimFailed() {
  ToastManager::ShowTerm("Error_Connection");
  CloseButton->SetActive(true);
}

// Shows the loading wheel only if the response takes a while.
void CLRewardsDialog::SetWaiting(bool wait) {
  _loadingIndicatorDelay.Kill();
  Blocker->SetActive(wait);
  LoadingIndicator->SetActive(false);
  if (!wait) return;
  _loadingIndicatorDelay =
      engine::CallLater(*this, LoadingIndicatorDelay, [this] { LoadingIndicator->SetActive(true); });
}

}  // namespace game
