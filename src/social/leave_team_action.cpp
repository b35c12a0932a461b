#include "social/leave_team_action.h"

#include <utility>

#include "shell/log_manager.h"
#include "social/chat_tab.h"
#include "social/social_helper.h"
#include "social/social_session.h"
#include "social/team_change.h"

namespace game {

void LeaveTeamAction::Begin() {
  if (!InProgress()) _teamToLeave = _session.JoinedTeam;
  BeginAction([this] { Perform(); });
}

// Sends the request, unless the player has already left. That happens if the response to an earlier attempt
// was lost: the login after the reconnect then shows that the player is in no team.
void LeaveTeamAction::Perform() {
  const SocialUser user = *_session.CurrentSocialUser;
  if (user.TeamId > 0)
    _session.TeamModule.RequestLeaveTeam();
  else
    HandleResponse(user, {});
}

void LeaveTeamAction::HandleResponse(const std::optional<SocialUser>& user, const SocialError& error) {
  EndAction([&] {
    if (user) {
      LogManager::Debug(LogTags::LeaveTeamAction, "Leaved from team: {0}", user->Text());
      // After a reconnect, the session no longer knows the team, but LeaveUser has to report it.
      if (!_session.JoinedTeam) _session.JoinedTeam = std::move(_teamToLeave);
      return LeaveUser(*user, _session, LeaveType::Leave);
    }
    if (error.ErrorNo == SocialError::WrongHost && CanRetry() && _session.ChangeHost(error.Host))
      return Retry();
    LogManager::Error(LogTags::LeaveTeamAction, "Can not leave team. Error no: {0} Error Msg: {1}",
                      error.ErrorNo, error.ErrorMessage);
    if (error.MayBeTeamMismatch())
      FailAndReconnect();
    else
      Fail();
  });
}

void LeaveTeamAction::PerformCancel() {
  OneAction::PerformCancel();
  _session.CurrentSocialHelper.LeaveEnded(false);
}

// Removes the player from the team in the game's data and on its pages. The server has already done its part.
void LeaveTeamAction::LeaveUser(const SocialUser& user, SocialSession& session, LeaveType leaveType) {
  SocialHelper& hub = session.CurrentSocialHelper;
  const std::optional<Team> team = std::exchange(session.JoinedTeam, {});
  session.OnlineUsers.clear();
  session.CurrentSocialUser = user;
  if (team)
    TeamChange::OnLeft(*team, leaveType == LeaveType::Kick);
  else
    TeamChange::OnLeftWhileOffline();
  hub.SwitchState(SocialState::NotJoinedToAnyTeam);
  if (ChatTab* chat = ChatTab::Instance()) {
    chat->ResetView();
    chat->ClearAll(true);
  }
  hub.LeaveEnded(true);
}

}  // namespace game
