#include "social/join_team_action.h"

#include <utility>

#include "analytics/event_sender.h"
#include "data/once_data_helper.h"
#include "data/tessary_date_time.h"
#include "data/user_id_helper.h"
#include "engine/clock.h"
#include "engine/guard.h"
#include "map/social_tutorial_animation.h"
#include "play/map_tutorial.h"
#include "shell/log_manager.h"
#include "social/chat_tab.h"
#include "social/page/joined_container.h"
#include "social/page/not_joined_container.h"
#include "social/social_helper.h"
#include "social/social_session.h"
#include "social/team_change.h"
#include "ui/toast_manager.h"

namespace game {
namespace {

void LockCreateForm(const SocialSession& session, bool lock) {
  CreateTeamTab& form = *session.CurrentSocialHelper.CurrentNotJoinedContainer->CurrentCreateTeamTab;
  if (lock)
    form.LockFields();
  else
    form.UnLockFields();
}

// Completes the tutorial about teams, and clears the player's pending requests to join other teams. If this
// fails, for example because the disk is full, the team page must still show the team.
void RecordMembership() {
  engine::RunGuarded("JoinTeamAction", [] {
    MapTutorial::CompleteSocialTutorial();
    OnceDataHelper::Instance()->RemoveAllStartingWith(SocialTeamPendinKey);
    OnceDataHelper::Instance()->CompleteKey(KeyHasJoinedTeam);
  });
}

}  // namespace

void JoinTeamAction::Begin(int64_t teamId, JoinReason reason, std::optional<SuggestedTeam> suggestedTeam) {
  if (!InProgress()) {  // otherwise BeginAction does nothing, and the pending request needs its data
    _lastTeamId = teamId;
    _reason = reason;
    _lastTeamEntry = std::move(suggestedTeam);
    const double now = engine::Clock::Current().SecondsSinceStart();
    _timePassed = _lastTeamEntry ? int(now - _lastTeamEntry->SuggestedTime) : 0;
  }
  BeginAction([this] { Perform(); });
}

void JoinTeamAction::Perform() {
  LockCreateForm(_session, true);
  LogManager::Debug(LogTags::JoinTeamAction, "Performing joining to team.");
  if (ChatTab* chat = ChatTab::Instance()) chat->ClearAll(true);
  _session.TeamModule.RequestJoinTeam(_lastTeamId);
}

// Ignores a response for another team: the server may repeat the response to an earlier request while this
// one is pending.
void JoinTeamAction::HandleResponse(const std::optional<JoinData>& joinData, const SocialError& error) {
  if (joinData && joinData->CurrentTeam.Id != _lastTeamId) return;
  EndAction([&] {
    LockCreateForm(_session, false);
    if (joinData)
      OnJoined(*joinData);
    else
      HandleError(error);
  });
}

void JoinTeamAction::PerformCancel() {
  LogManager::Debug(LogTags::JoinTeamAction, "Cancelling joining to team.");
  OneAction::PerformCancel();
  LockCreateForm(_session, false);
  ReportFailure({});
}

// Tells the player why joining has failed. If the game was only rejoining the player's own team, shows
// nothing, because the game retries automatically.
void JoinTeamAction::ShowFailure(std::string_view toast) const {
  if (!_session.CurrentSocialUser || _session.CurrentSocialUser->TeamId != _lastTeamId)
    OneAction::ShowFailure(toast);
}

// --- Success ---

void JoinTeamAction::OnJoined(const JoinData& joinData) {
  LogManager::Debug(LogTags::JoinTeamAction, "Join team succeded.");
  StoreTeam(joinData.CurrentTeam);
  SocialHelper& hub = _session.CurrentSocialHelper;
  _session.TeamModule.RequestOnlineUsers();
  ShowTeamPage();
  _session.RequestScores(_session.JoinedTeam->Members);
  hub.RequestInbox();
  UpdateAskLifeButton(joinData.ServerTime);
  if (ChatTab* chat = ChatTab::Instance()) chat->ShowHistory(joinData.Messages);
  _session.ChatModule.ResendUnconfirmed(joinData);
  SocialTutorialAnimation::EndIfRunning(true);
  constexpr bool isFounder = false;  // founders were reported when their team was created
  _session.ReportNewUser(isFounder);
  hub.JoinEnded(true, {});
}

// Stores the team in the session, and tells the rest of the game that the player has joined it.
void JoinTeamAction::StoreTeam(Team team) {
  for (auto& [id, member] : team.Members)
    if (member.HelpWeek < TessaryDateTime::GetServerWeek()) member.HelpCount = 0;
  LogManager::Debug(LogTags::JoinTeamAction, "Joined to team: {0}", team.Text());
  if (_session.CurrentSocialUser) _session.CurrentSocialUser->TeamId = team.Id;
  _session.JoinedTeam = std::move(team);
  _session.JoinBackoff.Reset();
  TeamChange::OnJoined(*_session.JoinedTeam, _reason);
  RecordMembership();
}

void JoinTeamAction::ShowTeamPage() {
  SocialHelper& hub = _session.CurrentSocialHelper;
  hub.CurrentNotJoinedContainer->CurrentSearchTab->ClearText();
  hub.CurrentNotJoinedContainer->CurrentCreateTeamTab->Deactivate();
  hub.SwitchState(SocialState::JoinedToTeam);
  JoinedContainer& page = *hub.CurrentJoinedContainer;
  page.UpdateTeamNames();
  page.UpdateOfflineUserCounts();
  page.MyTeamTab->UpdateTeamMembers();
}

// Updates the button that asks for lives. After each request, the player has to wait before the next one.
void JoinTeamAction::UpdateAskLifeButton(int64_t serverTime) {
  const auto& helps = _session.JoinedTeam->Helps;
  const auto own = helps.find(UserIdHelper::Instance()->UserId);
  if (own == helps.end() || own->second.NextTime <= serverTime)
    return _session.TeamModule.RequestMyLifeRequests();
  if (ChatTab* chat = ChatTab::Instance()) chat->SetAskLifeTime(serverTime, own->second.NextTime);
}

// --- Refusals ---

void JoinTeamAction::HandleError(const SocialError& error) {
  switch (error.ErrorNo) {
    case SocialError::WrongHost:
      if (CanRetry() && _session.ChangeHost(error.Host)) return Retry();
      return Fail();
    case SocialError::LevelTooLow:
      if (UserModule::SocialLevel() < error.Level) return ReportFailure(error, "Error_LowLevel");
      _session.UserModule.RequestUpdateMaxLevel();
      if (CanRetry()) return Retry();
      return Fail();
    case SocialError::TeamIsFull:
      if (_reason.Referral == JoinReason::REF_SUGGESTED)
        EventSender::SendSuggestedTeamFullEvent(_lastTeamId, _timePassed);
      return ReportFailure(error, "Error_TeamFull");
    case SocialError::JoinPending:
      return HandleJoinPending(error);
    case SocialError::WasRejected:
      return ReportFailure(error, "Error_Rejected");
    case SocialError::WasKicked:
      return ReportFailure(error, "Error_Kicked");
    default:
      return HandleUnexpectedError(error);
  }
}

// Reconnects if the server and the game may disagree about the player's team. If the game was only rejoining
// the player's own team, ChangesTeam returns false, and SocialHelper retries without a reconnect.
void JoinTeamAction::HandleUnexpectedError(const SocialError& error) {
  LogManager::Error(LogTags::JoinTeamAction, "Can not join to team. Error no: {0} Error Msg: {1}",
                    error.ErrorNo, error.ErrorMessage);
  if (ChangesTeam() && error.MayBeTeamMismatch()) return FailAndReconnect();
  ReportFailure(error, "Error_TryAgain");
}

// Called when the player has asked to join a closed team, whose leader has to accept them first.
void JoinTeamAction::HandleJoinPending(const SocialError& error) {
  engine::RunGuarded("JoinTeamAction", [this] {  // fails if the disk is full
    SocialTutorialAnimation::EndIfRunning(true);
    OnceDataHelper::Instance()->CompleteKey(GenerateIsPendingKey(_lastTeamId));
  });
  const std::string player = std::to_string(UserIdHelper::Instance()->UserId);
  const std::string leader = _lastTeamEntry ? std::to_string(_lastTeamEntry->Manager) : std::string();
  EventSender::SendEventThreaded("ClosedTeamRequest", UserModule::SocialLevel(), {}, player,
                                 std::to_string(_lastTeamId), leader);
  _session.CurrentSocialHelper.CurrentNotJoinedContainer->UpdateTeamButtons();
  ReportFailure(error, "Error_Pending");
}

void JoinTeamAction::ReportFailure(const SocialError& error, std::string_view toast) {
  if (!toast.empty()) ShowFailure(toast);
  SocialHelper& hub = _session.CurrentSocialHelper;
  // If the team page is still loading, the game was trying to rejoin the player's own team. As this has
  // failed, there is no team to show.
  if (hub.State() == SocialState::Loading) hub.SwitchState(SocialState::NoConnection);
  hub.JoinEnded(false, error);
}

}  // namespace game
