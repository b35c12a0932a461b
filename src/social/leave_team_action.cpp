#include "social/leave_team_action.h"

#include "shell/log_manager.h"
#include "social/chat_tab.h"
#include "social/social_helper.h"
#include "social/social_session.h"
#include "social/team_change.h"

namespace game {

void LeaveTeamAction::Begin() {
  BeginAction([this] { _session.TeamModule.RequestLeaveTeam(); });
}

void LeaveTeamAction::End(const std::optional<SocialUser>& user, const SocialError& error) {
  EndAction([&] {
    if (user) {
      LogManager::Debug(LogTags::LeaveTeamAction, "Leaved from team: {0}", user->Text());
      return LeaveUser(*user, _session, LeaveType::Leave);
    }
    if (error.ErrorNo == SocialError::AnotherHost && MayRepeat() && _session.ChangeHost(error.Host))
      return Repeat();
    LogManager::Error(LogTags::LeaveTeamAction, "Can not leave team. Error no: {0} Error Msg: {1}",
                      error.ErrorNo, error.ErrorMessage);
    Fail();
  });
}

void LeaveTeamAction::PerformCancel() {
  OneAction::PerformCancel();
  _session.CurrentSocialHelper.LeaveEnded(false);
}

void LeaveTeamAction::LeaveUser(const SocialUser& user, SocialSession& session, LeaveType leaveType) {
  SocialHelper& hub = session.CurrentSocialHelper;
  if (session.JoinedTeam)
    TeamChange::Left(*session.JoinedTeam, leaveType == LeaveType::Kick);
  else
    TeamChange::LostWhileAway();
  session.JoinedTeam.reset();
  session.OnlineUsers.clear();
  session.CurrentSocialUser = user;
  hub.SwitchState(SocialState::NotJoinedToAnyTeam);
  if (ChatTab* chat = ChatTab::Instance()) chat->ClearAll(true);
  hub.LeaveEnded(true);
}

}  // namespace game
