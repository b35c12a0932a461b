#include "social/social_helper.h"

#include <utility>

#include "analytics/event_sender.h"
#include "backend/network_helper.h"
#include "data/database_manager.h"
#include "data/inbox_dao.h"
#include "data/level_helper.h"
#include "data/preference_keys.h"
#include "data/transaction.h"
#include "data/user_id_helper.h"
#include "engine/fields.h"
#include "engine/label.h"
#include "engine/loop.h"
#include "engine/preferences.h"
#include "map/lives_page_controller.h"
#include "shell/constants.h"
#include "shell/log_manager.h"
#include "shell/string_extensions.h"
#include "social/badges.h"
#include "social/join_team_action.h"
#include "social/leave_team_action.h"
#include "social/page/joined_container.h"
#include "social/page/not_joined_container.h"
#include "social/page/social_loading.h"
#include "social/received_messages.h"
#include "social/social_session.h"
#include "social/team_actions.h"
#include "store/sales_data.h"

namespace game {
namespace {

const engine::Register<SocialHelper> registered{"SocialHelper"};

// Seconds until a lost connection is shown to a player who has just returned to the game.
constexpr float NoConnectionDelay = 5;
constexpr float ConnectionCheckInterval = Constants::PointThreeSeconds;
// Number of consecutive failed network checks that are tolerated. The next one closes the connection.
constexpr int MaxOfflineChecks = 10;

bool AreTeamsUnlocked() {
  return LevelHelper::Instance()->GetHighestLevelUserWon() >= SocialHelper::UnlockLevel;
}

}  // namespace

struct SocialHelper::Actions {
  SocialSession& Session;
  FetchTeamAction Fetch{Session};
  JoinTeamAction Join{Session};
  LeaveTeamAction Leave{Session};
  CreateTeamAction Create{Session};
  SearchTeamAction Search{Session};
  EditTeamAction Edit{Session};
  KickMemberAction Kick{Session};
  std::vector<OneAction*> All{&Fetch, &Join, &Leave, &Create, &Search, &Edit, &Kick};
};

SocialHelper::SocialHelper() = default;
SocialHelper::~SocialHelper() = default;

void SocialHelper::Describe(engine::Fields& fields) {
  fields("BadgesDictionary", BadgesDictionary);
  fields("CurrentJoinedContainer", CurrentJoinedContainer);
  fields("CurrentNotJoinedContainer", CurrentNotJoinedContainer);
  fields("subTabNotJoinedToTeam", subTabNotJoinedToTeam);
  fields("subTabJoinedToTeam", subTabJoinedToTeam);
  fields("subTabNotAvilableYet", subTabNotAvilableYet);
  fields("subTabNoInternet", subTabNoInternet);
  fields("NoInternetIcon", NoInternetIcon);
  fields("MaintenanceIcon", MaintenanceIcon);
  fields("NoInternetTitleText", NoInternetTitleText);
  fields("NoInternetInfoText", NoInternetInfoText);
  fields("LoadingIcon", LoadingIcon);
}

// --- The connection ---

void SocialHelper::OnStart() {
  if (!AreTeamsUnlocked()) return SwitchState(SocialState::TooEarly);
  ShowLoading(_state == SocialState::Loading);
}

void SocialHelper::StartSocialHelper() {
  if (!_started && AreTeamsUnlocked()) StartRoutine(KeepConnected());
}

engine::Routine SocialHelper::KeepConnected() {
  _started = true;
  int offlineChecks = 0;
  for (;;) {
    if (NetworkHelper::IsThereConnection()) {
      offlineChecks = 0;
      Connect();
    } else if (++offlineChecks > MaxOfflineChecks) {
      if (CurrentSession) CurrentSession->Close();
      SwitchState(SocialState::NoConnection);
    }
    co_await engine::Seconds(ConnectionCheckInterval);
  }
}

// Connects to the teams server, if necessary, and rejoins the player's team. If the player has no account on
// the game server yet, the team page shows SocialState::Maintenance instead.
void SocialHelper::Connect() {
  if (!CurrentSession) {
    if (UserIdHelper::Instance()->UserId <= 0) return SwitchState(SocialState::Maintenance);
    CurrentSession = std::make_unique<SocialSession>(*this);
    _actions = std::make_unique<Actions>(*CurrentSession);
  }
  if (!CurrentSession->HasSocket()) {
    CurrentSession->RetryNow();
    CurrentSession->ConnectSmart();  // chooses a host
  }
  JoinOwnTeam();
}

void SocialHelper::JoinOwnTeam() {
  const auto& user = CurrentSession->CurrentSocialUser;
  if (!CurrentSession->IsReady() || !user || user->TeamId <= 0 || CurrentSession->JoinedTeam) return;
  if (_actions->Join.InProgress() || _actions->Leave.InProgress()) return;
  if (!CurrentSession->JoinBackoff.IsOver()) return;
  CurrentSession->JoinBackoff.Begin();
  JoinToTeam(user->TeamId, {});
}

void SocialHelper::OnPause(bool paused) {
  if (!paused && CurrentSession) CurrentSession->OnApplicationResumed();
}

void SocialHelper::OnDestroyed() {
  _actions.reset();
  CurrentSession.reset();
}

// Reconnects. Cancels pending requests first, so that they aren't sent for a new account.
void SocialHelper::RefreshUser() {
  SocialHelper* hub = Instance();
  if (!hub || !hub->CurrentSession) return;
  hub->Disconnectted();
  hub->CurrentSession->Reconnect();
}

void SocialHelper::Disconnectted() {
  for (OneAction* action : _actions->All) action->CancelWithError();
}

// --- Requests by the player ---

void SocialHelper::FetchSuggestedTeams() {
  if (_actions) _actions->Fetch.Begin();
}

void SocialHelper::RequestSearchTeams(const std::string& text) {
  if (_actions) _actions->Search.Begin(text);
}

void SocialHelper::JoinToTeam(int64_t teamId, JoinReason reason, std::optional<SuggestedTeam> suggestedTeam) {
  if (_actions)
    _actions->Join.Begin(teamId, reason, std::move(suggestedTeam));
  else
    JoinEnded(false, {});
}

void SocialHelper::RequestLeaveTeam() {
  if (_actions)
    _actions->Leave.Begin();
  else
    LeaveEnded(false);
}

void SocialHelper::RequestCreateTeam(const std::string& name, const std::string& description,
                                     const std::string& badgeName, int levelNo, bool isClosedTeam) {
  if (!_actions) return;
  _actions->Create.Begin(engine::Value::Object({{"name", name},
                                                {"desc", description},
                                                {"level", levelNo},
                                                {"badge", badgeName},
                                                {"closed", int(isClosedTeam)}}),
                         SalesData::TeamCreate->CostInCoins);
}

void SocialHelper::EditTeamRequest(const std::string& description, int level, bool closed) {
  if (_actions)
    _actions->Edit.Begin(description, level, closed);
  else
    TeamEdited(false);
}

void SocialHelper::KickMember(int64_t userId) {
  if (_actions) _actions->Kick.Begin(userId);
}

void SocialHelper::SendChatMessage(const std::string& message) {
  const std::string text = RegexLib::RemoveTags(message);
  if (CurrentSession && !StringExtensions::Trim(text).empty())
    CurrentSession->ChatModule.RequestSendMessage(text);
}

void SocialHelper::RequestInbox() {
  if (CurrentSession) CurrentSession->TeamModule.RequestNextInboxItem();
}

// --- Responses from the server ---

void SocialHelper::SuggestedTeamsFetched(std::optional<std::vector<SuggestedTeam>> teams) {
  _actions->Fetch.HandleResponse(std::move(teams));
}

void SocialHelper::SearchTeamEnded(std::optional<std::vector<SuggestedTeam>> teams,
                                   const SocialError& error) {
  _actions->Search.HandleResponse(std::move(teams), error);
}

void SocialHelper::JoinToTeamEnded(const std::optional<JoinData>& joinData, const SocialError& error) {
  _actions->Join.HandleResponse(joinData, error);
}

void SocialHelper::LeaveTeamEnded(const std::optional<SocialUser>& user, const SocialError& error) {
  _actions->Leave.HandleResponse(user, error);
}

void SocialHelper::CreateTeamEnded(std::optional<int64_t> teamId, const SocialError& error) {
  _actions->Create.HandleResponse(teamId, error);
}

void SocialHelper::EditTeamResponse(std::optional<int64_t> teamId, const SocialError& error) {
  _actions->Edit.HandleResponse(teamId, error);
}

void SocialHelper::KickEnded(bool success) { _actions->Kick.HandleResponse(success); }

// Called when a life can't be added to the inbox, because it has no id. Reports this to analytics, once per
// sender.
void SocialHelper::ReportInboxError(const std::string& fromUser) const {
  engine::Preferences& preferences = engine::Preferences::Current();
  const std::string key = std::string(PreferenceKeys::INBOX_ERROR_PREFIX) + fromUser;
  if (fromUser.empty() || preferences.HasKey(key)) return;
  preferences.SetInt(key, 1);
  preferences.Save();
  const auto& team = CurrentSession->JoinedTeam;
  EventSender::SendLifeInboxErrorEvent(team ? team->Id : 0, CurrentSession->LatestHost);
}

// Called when a life has arrived from the server. Adds it to the player's inbox, unless it was received
// before. Confirms it in either case, because the server otherwise resends it.
void SocialHelper::RequestInboxEnded(const std::string& fromUser, const std::string& messageId,
                                     int64_t fromId) {
  if (messageId.empty()) return ReportInboxError(fromUser);  // a life without an id can't be confirmed
  Transaction changes(*DatabaseManager::Instance());
  const bool isNew = ReceivedMessages::Add(ReceivedMessages::Life, messageId) &&
                     InboxDAO::Instance()->AddEntry(fromUser, messageId, fromId, InboxDAO::ASK_LIVES_TYPE);
  changes.Commit();
  CurrentSession->TeamModule.RequestConsumeInboxItem(messageId, fromId);
  if (!isNew) return;
  if (LivesPageController::Instance()) LivesPageController::Instance()->Refresh();
  LogManager::Debug(LogTags::FillInboxAction, "Adding life with id {0}", messageId);
}

// --- State of the team page ---

void SocialHelper::SwitchState(SocialState state) {
  const bool showsNoConnectionSoon = _noConnectionTask.Running();
  if (state == _state && !showsNoConnectionSoon) return ShowOfflineReason();  // the reason may have changed
  LogManager::Debug(LogTags::SocialHelper, "Switching to state: {0}", state);
  if (state == SocialState::ChangingHost) return;  // the page stays as it is
  // A game that has just returned to the foreground usually reconnects quickly. Until then, the page only
  // shows the loading wheel.
  if (state == SocialState::NoConnection && SocialSession::JustAfterFocusIn()) {
    ShowLoading(true);
    if (!showsNoConnectionSoon) _noConnectionTask = StartRoutine(ShowNoConnectionLater());
    return;
  }
  _noConnectionTask.Stop();
  ShowLoading(state == SocialState::Loading);
  _state = state;
  ShowState();
}

engine::Routine SocialHelper::ShowNoConnectionLater() {
  co_await engine::Seconds(NoConnectionDelay);
  _noConnectionTask = {};
  SwitchState(SocialState::NoConnection);
}

void SocialHelper::ShowLoading(bool show) {
  if (show == std::exchange(_loading, show)) return;
  if (show)
    LoadingIcon->Display(true);
  else
    LoadingIcon->Hide();
}

void SocialHelper::ShowState() {
  const bool offline = _state == SocialState::NoConnection, closed = _state == SocialState::Maintenance;
  subTabNoInternet->SetActive(offline || closed);
  NoInternetIcon->SetActive(offline);
  MaintenanceIcon->SetActive(closed);
  ShowOfflineReason();
  subTabNotJoinedToTeam->SetActive(_state == SocialState::NotJoinedToAnyTeam);
  subTabJoinedToTeam->SetActive(_state == SocialState::JoinedToTeam);
  subTabNotAvilableYet->SetActive(_state == SocialState::TooEarly);
}

// Updates the text that says why the team page is offline: the teams server is down for maintenance, the
// phone has no internet connection, or the phone can't reach the teams server. The text is hidden in other
// states.
void SocialHelper::ShowOfflineReason() {
  const char *title = "NoInternetConnection", *info = "YouNeedInternetWithReason";
  if (_state == SocialState::Maintenance) {
    title = "MaintenanceBreak";
    info = "MaintenanceBreakDesc";
  } else if (NetworkHelper::IsThereConnection()) {
    title = "NoConnection";
    info = "Page_Team_UnreachableMessage";
  }
  NoInternetTitleText->SetTerm(title);
  NoInternetInfoText->SetTerm(info);
}

}  // namespace game
