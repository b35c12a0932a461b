#include "social/team_actions.h"

#include <algorithm>
#include <utility>

#include "analytics/event_sender.h"
#include "data/keys.h"
#include "data/once_data_helper.h"
#include "data/tessary_date_time.h"
#include "data/user_id_helper.h"
#include "map/map_manager.h"
#include "shell/log_manager.h"
#include "social/page/not_joined_container.h"
#include "social/social_helper.h"
#include "social/social_session.h"

namespace game {
namespace {

// Resets HelpCount, the number of lives given in a week, for teams whose count belongs to a week before
// `week`.
void ClearHelpsBefore(int64_t week, std::vector<SuggestedTeam>& teams) {
  for (SuggestedTeam& team : teams)
    if (team.HelpWeek < week) team.HelpCount = 0;
}

// Returns the latest week in which one of the teams has given lives. It counts as the current week.
int64_t NewestHelpWeek(const std::vector<SuggestedTeam>& teams) {
  return teams.empty() ? 0 : std::ranges::max(teams, {}, &SuggestedTeam::HelpWeek).HelpWeek;
}

void ReportSearch(const std::string& text) {
  LogManager::Debug(LogTags::LumoAnalytics, "Event Triggered Search >Text:{0}", text);
  EventSender::SendEventThreaded("Search", UserModule::SocialLevel(), {},
                                 std::to_string(UserIdHelper::Instance()->UserId), text);
}

const NotJoinedContainer& PageOf(const SocialSession& session) {
  return *session.CurrentSocialHelper.CurrentNotJoinedContainer;
}

}  // namespace

// --- Suggested teams ---

void FetchTeamAction::Begin() {
  BeginAction([this] { _session.TeamModule.RequestSuggestedTeams(); });
}

void FetchTeamAction::HandleResponse(std::optional<std::vector<SuggestedTeam>> teams) {
  EndAction([&] {
    if (!teams) return;  // the tab keeps its old suggestions
    ClearHelpsBefore(TessaryDateTime::GetServerWeek(), *teams);
    PageOf(_session).CurrentTeamsTab->CreateEntries(std::move(*teams));
  });
}

void FetchTeamAction::ShowFailure(std::string_view toast) const {
  const ContainerManager& pages = *MapManager::Instance()->CurrentContainerManager;
  const bool isListOpen = PageOf(_session).CurrentTeamsTab->Host().Active();
  if (isListOpen && pages.GetActivePage() == MapPage::Social) OneAction::ShowFailure(toast);
}

// --- Search ---

void SearchTeamAction::Begin(const std::string& text) {
  BeginAction([this, text] {
    ReportSearch(text);
    _session.TeamModule.RequestSearchTeams(text);
  });
}

void SearchTeamAction::HandleResponse(std::optional<std::vector<SuggestedTeam>> teams,
                                      const SocialError& error) {
  EndAction([&] {
    SearchTeamTab& tab = *PageOf(_session).CurrentSearchTab;
    if (!teams) {
      LogManager::Debug(LogTags::SearchTeamAction, "Can not fetch searches:{0}", error.Text());
      return tab.ShowError();
    }
    ClearHelpsBefore(NewestHelpWeek(*teams), *teams);
    tab.CreateEntries(std::move(*teams));
  });
}

void SearchTeamAction::PerformCancel() {
  OneAction::PerformCancel();
  PageOf(_session).CurrentSearchTab->ShowError();
}

// --- Creating a team ---

void CreateTeamAction::Begin(engine::Value request, int price) {
  BeginAction([this, request = std::move(request), price] {
    // The player may have a team by now: if the connection was lost after an earlier request, the login shows
    // whether it was successful.
    if (_session.CurrentSocialUser->TeamId > 0) return EndAction([] {});
    PageOf(_session).CurrentCreateTeamTab->LockFields();
    _createTeamRequest = request;
    _session.TeamModule.RequestCreateTeam(request, price);
  });
}

void CreateTeamAction::HandleResponse(std::optional<int64_t> teamId, const SocialError& error) {
  EndAction([&] {
    if (!teamId) {
      LogManager::Debug(LogTags::CreateTeamAction, "Can not create team. Error no: {0} Error Msg: {1}",
                        error.ErrorNo, error.ErrorMessage);
      if (error.MayBeTeamMismatch()) return FailAndReconnect();
      return Fail();
    }
    if (auto& founder = _session.CurrentSocialUser) {
      founder->TeamId = *teamId;
      constexpr bool isFounder = true;
      _session.ReportNewUser(isFounder);
      EventSender::SendCreateTeamEvent(_createTeamRequest, *founder);
    }
    _session.CurrentSocialHelper.JoinToTeam(*teamId, {JoinReason::CREATE});
    OnceDataHelper::Instance()->CompleteKey(KeyHasJoinedTeam);
  });
}

void CreateTeamAction::PerformCancel() {
  OneAction::PerformCancel();
  PageOf(_session).CurrentCreateTeamTab->UnLockFields();
}

// --- Editing a team ---

void EditTeamAction::Begin(const std::string& description, int level, bool closed) {
  BeginAction([=, this] {
    _description = description;
    _level = level;
    _isClosed = closed;
    _session.TeamModule.RequestEditTeam(description, level, closed);
  });
}

void EditTeamAction::HandleResponse(std::optional<int64_t> teamId, const SocialError& error) {
  EndAction([&] {
    if (!teamId) return Fail();
    UpdateTeam();
    _session.CurrentSocialHelper.TeamEdited(true);
  });
}

void EditTeamAction::UpdateTeam() {
  if (!_session.JoinedTeam) return;
  Team& team = *_session.JoinedTeam;
  EventSender::SendTeamEditEvent(team, _description, _level, _isClosed);
  team.Desc = _description;
  team.Level = _level;
  team.Closed = _isClosed;
}

// Tells the player that editing the team has failed. The dialog itself shows no error.
void EditTeamAction::PerformCancel() {
  OneAction::PerformCancel();
  _session.CurrentSocialHelper.TeamEdited(false);
  ShowFailure("Error_TryAgain");
}

// --- Removing a member ---

void KickMemberAction::Begin(int64_t userId) {
  if (InProgress()) return ShowFailure("Error_TryAgain");  // only one member at a time
  BeginAction([this, userId] { _session.TeamModule.RequestKick(userId); });
}

void KickMemberAction::HandleResponse(bool success) {
  EndAction([&] {
    if (!success) PerformCancel();
  });
}

// Tells the leader that removing the member has failed. The dialog can't do that, because it has already
// closed.
void KickMemberAction::PerformCancel() {
  OneAction::PerformCancel();
  ShowFailure("Error_TryAgain");
}

}  // namespace game
