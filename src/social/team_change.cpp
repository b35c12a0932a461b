#include "social/team_change.h"

#include "data/facebook_leaderboard_dao.h"
#include "data/players_leaderboard_dao.h"
#include "data/team_leaderboard_dao.h"
#include "data/user_id_helper.h"
#include "social/user_module.h"

namespace game {
namespace {

// What the player adds to the score of a team.
int PlayerScore() { return UserModule::SocialLevel(); }

void ShowTeam(const PlayerTeam& team) {
  PlayersLeaderboardDAO::Instance()->UpdateCurrentUserTeam(team);
  FacebookLeaderboardDAO::Instance()->UpdateCurrentUserTeam(team);
}

}  // namespace

void TeamChange::ShowInLeaderboards(const Team& team) {
  TeamLeaderboardDAO::Instance()->UpdateUserTeamIfPossible(team.Id, PlayerScore());
  ShowTeam({team.Id, team.Name, team.Badge});
}

void TeamChange::Left(const Team& team) {
  TeamLeaderboardDAO::Instance()->UpdateUserTeamIfPossible(team.Id, -PlayerScore());
  ShowTeam({});
  Forget();
}

void TeamChange::Forget() { UserIdHelper::Instance()->UpdateUserTeam(0, "", 0); }

}  // namespace game
