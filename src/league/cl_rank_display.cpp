#include "league/cl_rank_display.h"

#include "backend/backend_caller.h"
#include "backend/network_helper.h"
#include "engine/fields.h"
#include "engine/label.h"
#include "league/champions_league_helper.h"
#include "map/map_manager.h"
#include "map/new_map_animation_controller.h"
#include "shell/log_manager.h"
#include "ui/countdown.h"

namespace game {
namespace {

const engine::Register<CLRankDisplay> registered{"CLRankDisplay"};

// Delays in seconds.
constexpr float FirstPollDelay = 1, PollDelay = 60;
constexpr float MapCheckDelay = 0.5f;  // while the map's opening sequence is running

bool IsResultPending() {
  return ChampionsLeagueHelper::Status() == ClStatusType::CONNECTED && ChampionsLeagueHelper::Duration() == 0;
}

}  // namespace

void CLRankDisplay::Describe(engine::Fields& fields) {
  fields("Rank", Rank);
  fields("Countdown", Countdown);
  fields.Action("OnClick", [this] { OnClick(); });
}

void CLRankDisplay::Activate(bool shouldShowRank, bool shouldShowTimer) {
  Host().SetActive(shouldShowRank);
  if (!shouldShowRank) return;
  UpdateRank(ChampionsLeagueHelper::Rank());
  if (!shouldShowTimer) return Countdown->Start(0);  // shows "finished"
  // Stops when the result has arrived, or when the server has extended the league.
  if (!IsResultPending()) _polling.Stop();
  // When the time is up, each Start calls back at once, also after each response.
  Countdown->Start(ChampionsLeagueHelper::Duration(), [this] {
    if (!_polling.Running()) _polling = StartRoutine(PollResult());
  });
}

// The server may take a while to determine the result, so the game asks for it once a minute.
engine::Routine CLRankDisplay::PollResult() {
  for (float delay = FirstPollDelay; IsResultPending(); delay = PollDelay) {
    co_await engine::Seconds(delay);
    while (MapManager::Instance()->CurrentNewMapAnimationController->AnimationFlowInProgress)
      co_await engine::Seconds(MapCheckDelay);
    LogManager::Debug(LogTags::ChampionsLeague, "CLRank Display > CheckStatusCommand Called");
    CommandList commands;
    ChampionsLeagueHelper::AddStatusCommand(commands);
    BackendCaller::Send(std::move(commands));
  }
}

void CLRankDisplay::UpdateRank(int rank) { Rank->SetText("#" + std::to_string(rank)); }

void CLRankDisplay::OnClick() { NetworkHelper::ShowIfConnected("CLLeaderboardDialog", false); }

}  // namespace game
