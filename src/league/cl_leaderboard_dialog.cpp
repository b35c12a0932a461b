#include "league/cl_leaderboard_dialog.h"

#include "analytics/event_sender.h"
#include "backend/backend_caller.h"
#include "data/level_helper.h"
#include "data/user_id_helper.h"
#include "engine/fields.h"
#include "league/champions_league_helper.h"
#include "league/cl_commands.h"
#include "league/player_ranking.h"
#include "ui/countdown.h"
#include "ui/toast_manager.h"

namespace game {
namespace {
const engine::Register<CLLeaderboardDialog> registered{"CLLeaderboardDialog"};
}

void CLLeaderboardDialog::Describe(engine::Fields& fields) {
  SimpleDialog::Describe(fields);
  fields("Ranking", Ranking);
  fields("Countdown", Countdown);
  fields("LoadingIndicator", LoadingIndicator);
}

void CLLeaderboardDialog::OnStart() {
  Countdown->Start(ChampionsLeagueHelper::Duration());
  LoadingIndicator->SetActive(true);
  BackendCaller::Send<CLGetLeaderboardCommand>([dialog = engine::Ref(this)](const auto* response) {
    if (dialog) dialog->OnCommandResponse(response);
  });
  if (ChampionsLeagueHelper::GetRewards().Empty()) return;
  EventSender::SendEventThreaded("CLLeaderboardOpen", LevelHelper::Instance()->GetHighestLevelUserWon() + 1,
                                 {}, std::to_string(UserIdHelper::Instance()->UserId));
}

void CLLeaderboardDialog::PlayedIn() {
  _isPlayedIn = true;
  ShowRanking();
}

// Shows the ranking, or the last known one if the request has failed.
void CLLeaderboardDialog::OnCommandResponse(const wire::ClGetLeaderboardResponseMessage* response) {
  if (response && response->leaderboard)
    ChampionsLeagueHelper::Instance()->UpdateLeaderboardFromDialog(*response->leaderboard);
  _hasResponse = true;
  ShowRanking();
}

void CLLeaderboardDialog::ShowRanking() {
  if (!_isPlayedIn || !_hasResponse) return;
  LoadingIndicator->SetActive(false);
  if (!ChampionsLeagueHelper::Leaderboard().empty()) return Ranking->Show(ChampionsLeagueHelper::Ranking());
  ToastManager::ShowTerm("Error_Connection");
  Close();
}

}  // namespace game
