#include "league/cl_rank_display.h"

#include "backend/network_helper.h"
#include "dialogs/countdown.h"
#include "engine/fields.h"
#include "engine/label.h"
#include "league/champions_league_helper.h"

namespace game {
namespace {
const engine::Register<CLRankDisplay> registered{"CLRankDisplay"};
}

void CLRankDisplay::Describe(engine::Fields& fields) {
  fields("Rank", Rank);
  fields("Countdown", Countdown);
  fields.Action("OnClick", [this] { OnClick(); });
}

void CLRankDisplay::Activate(bool shouldShowRank, bool shouldShowTimer) {
  Host().SetActive(shouldShowRank);
  if (!shouldShowRank) return;
  UpdateRank(ChampionsLeagueHelper::Rank());
  Countdown->Start(shouldShowTimer ? ChampionsLeagueHelper::Duration() : 0);
}

void CLRankDisplay::UpdateRank(int rank) { Rank->SetText("#" + std::to_string(rank)); }

void CLRankDisplay::OnClick() { NetworkHelper::ShowIfConnected("CLLeaderboardDialog", false); }

}  // namespace game
