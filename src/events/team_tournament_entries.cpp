#include "events/team_tournament_entries.h"

#include "data/inventory_item_type.h"
#include "engine/fields.h"
#include "engine/label.h"
#include "events/team_view.h"
#include "ui/player_row.h"
#include "ui/reward_cell.h"

namespace game {
namespace {
const engine::Register<TeamTournamentTeamEntry> registeredTeam{"TeamTournamentTeamEntry"};
const engine::Register<TeamTournamentPlayerEntry> registeredPlayer{"TeamTournamentPlayerEntry"};
}  // namespace

void TeamTournamentTeamEntry::Describe(engine::Fields& fields) {
  fields("Row", Row);
  fields("Team", Team);
  fields("StarScoreText", StarScoreText);
  fields("Prize", Prize);
}

void TeamTournamentTeamEntry::SetContent(const TeamTournamentTeamEntryData& data) {
  Row->ShowName(data.TeamName, data.IsCurrentTeam);
  Row->ShowRank(data.Rank);
  Team->SetTeam(data.TeamId, data.TeamBadge);
  StarScoreText->SetText(std::to_string(data.StarScore));
  Prize->Show({InventoryItemType::Coins, data.RewardAmount}, data.Rank);
}

void TeamTournamentPlayerEntry::Describe(engine::Fields& fields) {
  fields("Row", Row);
  fields("StarScoreText", StarScoreText);
}

void TeamTournamentPlayerEntry::SetContent(const TeamTournamentPlayerEntryData& data) {
  if (!Row) return;
  Row->ShowName(data.Nickname, data.IsCurrentUser, data.IsTeamLeader);
  Row->ShowRank(data.Rank, 0);
  StarScoreText->SetText(std::to_string(data.StarScore));
}

}  // namespace game
