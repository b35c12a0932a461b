#include "social/team_change.h"

#include <utility>

#include "analytics/event_sender.h"
#include "backend/backend_caller.h"
#include "data/facebook_leaderboard_dao.h"
#include "data/players_leaderboard_dao.h"
#include "data/team_leaderboard_dao.h"
#include "data/user_id_helper.h"
#include "engine/guard.h"
#include "events/general_event_manager.h"
#include "events/team_chest_commands.h"
#include "events/team_chest_event_manager.h"
#include "events/team_tournament_commands.h"
#include "events/team_tournament_event_manager.h"
#include "league/champions_league_helper.h"
#include "map/lives_page_controller.h"
#include "map/ranking/facebook_leaderboard_tab_page.h"
#include "map/ranking/leaderboard_page_controller.h"
#include "social/team_change_command.h"
#include "social/unpaid_team.h"
#include "social/user_module.h"

namespace game {
namespace {

// The player's contribution to the team score.
int PlayerScore() { return UserModule::SocialLevel() + ChampionsLeagueHelper::CurrentStage(); }

void UpdateLeaderboards(const PlayerTeam& team, int64_t scoringTeam, int score) {
  TeamLeaderboardDAO::Instance()->UpdateUserTeamIfPossible(scoringTeam, score);
  PlayersLeaderboardDAO::Instance()->UpdateCurrentUserTeam(team);
  FacebookLeaderboardDAO::Instance()->UpdateCurrentUserTeam(team);
}

// If the player has joined a different team than before (`isNew`), reports that to the game server. Then
// requests the team's status in the events. In the opposite order, the server would respond for the old team.
void NotifyGameServer(const Team& team, bool isNew) {
  CommandList commands;
  if (isNew)
    commands.Add<TeamChangeCommand>(TeamChangeCommand::Join, UserIdHelper::Instance()->UserId, team.Id);
  if (const auto* chest = GeneralEventManager::TeamChest(); chest && (isNew || !chest->ChestEntity()))
    commands.Add<TcGetStatusCommand>(team.Id, chest->EventId());
  if (const auto* tournament = GeneralEventManager::TeamTournament(); tournament && isNew)
    commands.Add<TtGetStatusCommand>(tournament->EventId(), tournament->GroupId(), team.Id);
  if (!commands.Empty()) BackendCaller::Send(std::move(commands));
}

// Removes the team's data from the events. Players who leave their team during a tournament can't take part
// in it any more.
void LeaveEvents(bool byChoice) {
  if (auto* chest = GeneralEventManager::TeamChest()) chest->LeaveTeam();
  if (auto* tournament = GeneralEventManager::TeamTournament())
    tournament->LeaveTeam(byChoice && tournament->Status() > TeamTournamentEventManager::StatusOpen);
}

// Stores the player's team and updates the pages that depend on it. If the player has merely rejoined the
// same team after a reconnect, the lists aren't rebuilt, because that would scroll them back to the top.
void StoreTeam(const Team& team) {
  const bool isNew = UserIdHelper::Instance()->TeamId() != team.Id;
  UserIdHelper::Instance()->UpdateUserTeam(team.Id, team.Name, int(team.Members.size()));
  auto* ranking = LeaderboardPageController::Instance();
  if (ranking) ranking->CurrentFacebookLeaderboardTabPage->UpdateNotConnectedContainer();
  if (!isNew) return;
  if (ranking) ranking->UpdateLeaderboardScrolls();
  if (auto* page = LivesPageController::Instance()) page->Refresh();
}

// Runs all steps, even if one of them fails, for example because the disk is full. The teams server has
// already made the change, so the game can't undo it.
void RunAllGuarded(std::initializer_list<std::function<void()>> steps) {
  engine::RunAllGuarded("TeamChange", steps);
}

// Updates the leaderboards, the game server, the events and the stored team when the player is no longer in
// the team.
void EndMembership(int64_t teamId, bool byChoice) {
  const PlayerTeam noTeam;
  RunAllGuarded({[&] { UpdateLeaderboards(noTeam, teamId, -PlayerScore()); },
                 [&] {
                   BackendCaller::Send<TeamChangeCommand>(TeamChangeCommand::Leave,
                                                          UserIdHelper::Instance()->UserId, teamId);
                 },
                 [&] { LeaveEvents(byChoice); }, [] { StoreTeam({}); }});
}

}  // namespace

void TeamChange::OnJoined(const Team& team, JoinReason reason) {
  const bool isNew = UserIdHelper::Instance()->TeamId() != team.Id;
  // A leader may have created the team, and still has to pay for it if the response was lost.
  const bool isLeader = team.Manager == UserIdHelper::Instance()->UserId;
  if (isNew && reason.JoinType) EventSender::SendTeamJoinEvent(team, reason.JoinType, reason.Referral);
  RunAllGuarded({[&] {
                   if (isNew) UpdateLeaderboards({team.Id, team.Name, team.Badge}, team.Id, PlayerScore());
                 },
                 [&] {
                   // If this fails, the team isn't stored either, so that the next login reports it.
                   NotifyGameServer(team, isNew);
                   StoreTeam(team);
                 },
                 [&] { UnpaidTeam::Settle(isLeader); }});
}

// If the response to the player's request to leave was lost, the next login has already called
// OnLeftWhileOffline, and no team is stored any more.
void TeamChange::OnLeft(const Team& team, bool kicked) {
  EventSender::SendTeamLeaveEvent(team, UserIdHelper::Instance()->UserId, kicked);
  if (UserIdHelper::Instance()->TeamId()) EndMembership(team.Id, true);
}

void TeamChange::OnLeftWhileOffline() {
  if (const int64_t team = UserIdHelper::Instance()->TeamId()) EndMembership(team, false);
}

}  // namespace game
