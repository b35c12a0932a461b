#include "social/social_session.h"

#include <algorithm>
#include <utility>

#include "analytics/event_sender.h"
#include "backend/backend_caller.h"
#include "data/server_info_data_helper.h"
#include "data/user_id_helper.h"
#include "engine/clock.h"
#include "engine/http.h"
#include "engine/loop.h"
#include "engine/random.h"
#include "league/cl_commands.h"
#include "map/social_tutorial_animation.h"
#include "shell/addresses.h"
#include "shell/focus.h"
#include "shell/log_manager.h"
#include "shell/task.h"
#include "shell/tessary_native_tools.h"
#include "social/page/joined_container.h"
#include "social/social_commands.h"
#include "social/social_helper.h"

namespace game {
namespace {

constexpr int HostCount = 4;
constexpr double ConnectTimeout = 10, LoginTimeout = 60;  // seconds
// Seconds from the beginning of an attempt to connect to the check for maintenance, and from there to the
// message that there is no connection.
constexpr float MaintenanceCheckDelay = 5, NoConnectionDelay = 5;
constexpr double TracerouteInterval = 600;
// Text in the response of the health check while the server is down for maintenance.
constexpr std::string_view maintenanceMark = "\"error\":99";

engine::PerRun<double> lastTraceroute{-TracerouteInterval};
// Whether a connection problem has been reported to analytics since the last login.
engine::PerRun<bool> isOutageReported{false};

// Returns whether the text is just a host name or IP address, with an optional port. Anything else, such as a
// path or a user name, could lead to another server.
bool IsValidHost(std::string_view host) {
  const size_t colon = std::min(host.find(':'), host.size());
  const std::string_view name = host.substr(0, colon), port = host.substr(colon);
  const auto fits = [](unsigned char c) { return c < 128 && (std::isalnum(c) || c == '-' || c == '.'); };
  if (name.empty() || name.size() > 253 || !std::ranges::all_of(name, fits)) return false;
  return port.empty() ||
         (port.size() > 1 && port.size() < 7 && port.find_first_not_of("0123456789", 1) == port.npos);
}

std::string HostOf(const std::string& url) {
  const size_t begin = url.find("//") + 2;
  return url.substr(begin, url.find_first_of(":/", begin) - begin);
}

void ApplyScores(const wire::ClUserScoresResponseMessage& response, Team& team) {
  for (const wire::ClMember& member : response.member) {
    const auto id = engine::ToNumber<int64_t>(member.id.value_or(""));
    const auto found = team.Members.find(id.value_or(0));
    if (found != team.Members.end()) found->second.CLScore = member.score;
  }
}

}  // namespace

SocialSession::SocialSession(SocialHelper& helper) : CurrentSocialHelper(helper) {}
SocialSession::~SocialSession() { _monitor.Stop(); }

bool SocialSession::JustAfterFocusIn() {
  constexpr double seconds = 4;
  return engine::Loop::Instance()->Now() - LastTimeFocused < seconds;
}

// --- Choosing a host ---

void SocialSession::ConnectSmart() {
  const std::string url = ChooseAddress();
  // Without a teams server, the team page shows this state.
  if (url.empty()) return CurrentSocialHelper.SwitchState(SocialState::Maintenance);
  Connect(url);
}

// Returns the address to connect to. If all hosts share an address, it is that one. Otherwise, it is the host
// of the player's team, because other hosts would redirect the player there. Without a team, and for every
// second reconnect, it is a random host.
std::string SocialSession::ChooseAddress() {
  if (SingleConnectionEndpoint) return SharedAddress();
  const int64_t team = UserIdHelper::Instance()->TeamId();
  const bool usesTeamHost = team > 0 && _reconnectCount < 2;
  if (!usesTeamHost) _reconnectCount = 0;
  const int64_t host = usesTeamHost ? team % HostCount : engine::Random::Visuals().Range(0, HostCount);
  return Address("Socket" + std::to_string(host + 1));
}

// Returns the address that all hosts share. It ends with the id of the team, of a player without a team, or a
// random number, so that a load balancer can choose the host. Returns an empty string without a teams server.
std::string SocialSession::SharedAddress() {
  const std::string root = Address("Socket");
  if (root.empty()) return {};
  int64_t id = UserIdHelper::Instance()->TeamId();
  if (!id) id = UserIdHelper::Instance()->UserId;
  if (!id) id = engine::Random::Visuals().Range(1, 100);
  return root + std::to_string(id);
}

void SocialSession::Connect(const std::string& url) {
  LogManager::Debug(LogTags::SocialSession, "Connecting to {0}", url);
  _socket = std::make_unique<engine::SocketIo>(
      url, engine::SocketIo::Options{.ConnectTimeout = ConnectTimeout, .Backoff = _connectBackoff});
  UserModule.RegisterHandlers(*_socket);
  TeamModule.RegisterHandlers(*_socket);
  ChatModule.RegisterHandlers(*_socket);
  _socket->On(SocialCommands::Connect, [this](auto&) { OnConnect(); });
  _socket->On(SocialCommands::Disconnect, [this](auto&) { OnDisconnect(); });
  _socket->OnError = [this](engine::SocketError error, const std::string& why) { OnError(error, why); };
  _connectionState = ConnectionState::Connecting;
  ClearPlayerData();
  _errorCount = 0;
  _monitor.Stop();
  _monitor = StartTask(MonitorConnection(*this));
}

void SocialSession::Reconnect() {
  RetryNow();
  ReopenConnection();
}

void SocialSession::ReconnectLater() {
  if (_connectBackoff->IsOver()) _connectBackoff->Begin();
  ReopenConnection();
}

void SocialSession::RetryNow() {
  _connectBackoff->End();
  JoinBackoff.End();
}

void SocialSession::ReopenConnection() {
  LogManager::Debug(LogTags::SocialSession, "Reconnectting...");
  Close();
  ++_reconnectCount;
  ConnectSmart();
}

bool SocialSession::ChangeHost(const std::string& host) {
  if (!IsValidHost(host)) {
    LogManager::Error(LogTags::SocialSession, "Cannot change host: the server sent no valid host name.");
    return false;
  }
  LogManager::Debug(LogTags::SocialSession, "Changing host to {0}", host);
  LatestHost = host;
  CloseSocket(ConnectionState::ChangingHost);
  Connect("https://" + host + "/socket.io/");
  return true;
}

void SocialSession::Close() { CloseSocket(ConnectionState::None); }

void SocialSession::CloseSocket(ConnectionState next) {
  _connectionState = next;
  _monitor.Stop();
  if (_socket) _socket->Close();
  _socket.reset();
}

void SocialSession::Emit(std::string_view event, const std::vector<engine::Value>& arguments) {
  if (_socket) _socket->Emit(event, arguments);
}

// --- Connection events ---

void SocialSession::OnConnect() {
  _connectionState = ConnectionState::Connected;
  _hasCheckedMaintenance = false;
}

void SocialSession::OnLoggedIn() {
  _connectionState = ConnectionState::Ready;
  _connectBackoff->Reset();
  isOutageReported = false;
  TeamModule.ClearPendingDecisions();
}

// Called when an open connection has ended. Unless it was closed for good, the socket reconnects by itself,
// and the server then requests a new login (UserModule::OnDoAuthenticate).
void SocialSession::OnDisconnect() {
  const bool isLost = IsConnected();  // otherwise, the session itself has closed the connection
  if (isLost) {
    ReportLostConnection();
    _connectionState = ConnectionState::Connecting;
  }
  CurrentSocialHelper.SwitchState(_connectionState == ConnectionState::ChangingHost
                                      ? SocialState::ChangingHost
                                      : SocialState::NoConnection);
  CurrentSocialHelper.Disconnectted();  // cancels the pending requests
  ClearPlayerData();
  if (!isLost) return;
  _monitor.Stop();
  // The server closes the connection for good when the player connects with another device.
  const bool wasTakenOverInBackground = _socket->IsClosed() && JustAfterFocusIn();
  _monitor = StartTask(wasTakenOverInBackground ? ReclaimConnection(*this) : MonitorConnection(*this));
}

// Reports the loss of the connection to analytics, once for each outage.
void SocialSession::ReportLostConnection() const {
  const bool isNewOutage = IsReady() || !*isOutageReported;
  if (!isNewOutage || JustAfterFocusIn()) return;
  isOutageReported = true;
  EventSender::SendSocketDisconnectedEvent(_lastError, _lastErrorMessage);
}

// Clears the player's data. The server sends it again after the next login.
void SocialSession::ClearPlayerData() {
  UserModule.WaitingCreateUser = false;
  CurrentSocialUser.reset();
  JoinedTeam.reset();
  OnlineUsers.clear();
}

// Reconnects after another of the player's devices has taken over the connection while the game was in the
// background. The server keeps only the newest connection of each player.
engine::Routine SocialSession::ReclaimConnection(engine::Ref<SocialSession> session) {
  co_await engine::Seconds(1);
  session->Reconnect();
}

// Shows that there is no connection. The first error after a call to Connect is only reported to analytics,
// because the socket retries by itself.
void SocialSession::OnError(engine::SocketError error, const std::string& why) {
  _lastError = engine::Format("{0}", error);
  _lastErrorMessage = why;
  if (JustAfterFocusIn())
    LogManager::Debug(LogTags::SocketHelper, "Socket Error After Focus Out/In: {0}", error);
  else
    LogManager::Warning(LogTags::SocketHelper, "Socket Error: {0}/{1}", error, why);
  ++_errorCount;
  if (_errorCount == 1) return ReportFailedConnection();
  CurrentSocialHelper.SwitchState(SocialState::NoConnection);
  SocialTutorialAnimation::EndIfRunning(false);
  StartTraceroute();
}

// Reports to analytics that the game can't connect, once for each outage.
void SocialSession::ReportFailedConnection() const {
  if (_socket->IsOpen() || *isOutageReported) return;
  isOutageReported = true;
  EventSender::SendSocketConnectionErrorEvent(int(ConnectTimeout));
}

void SocialSession::StartTraceroute() {
  const double now = engine::Clock::Current().SecondsSinceStart();
  if (now - lastTraceroute < TracerouteInterval) return;
  lastTraceroute = now;
  TessaryNativeTools::Instance()->StartTraceroute(HostOf(_socket->Url));
}

// Handles an attempt to connect that takes too long. First checks whether the server is down for maintenance,
// then tells the player that there is no connection. Opens a new connection, possibly to another host, only
// when the attempt has failed, or when the login has taken a minute, because players who reconnect lose their
// place in the queue of a busy server. The destructor of `session` stops this routine.
engine::Routine SocialSession::MonitorConnection(engine::Ref<SocialSession> session) {
  co_await engine::Seconds(MaintenanceCheckDelay);
  if (session->IsReady()) co_return;
  session->CheckForMaintenance();
  co_await engine::Seconds(NoConnectionDelay);
  SocialHelper& hub = session->CurrentSocialHelper;
  if (session->IsReady() || hub.State() == SocialState::Maintenance) co_return;
  hub.SwitchState(SocialState::NoConnection);
  SocialTutorialAnimation::EndIfRunning(false);
  // Waits until the game is connected or an attempt to connect has failed. If the server itself has closed
  // the connection, neither happens, and this routine never reconnects. That is intended, because the player
  // may be using another phone.
  co_await engine::Until([session] {
    const bool hasAttemptFailed = !session->_connectBackoff->IsOver();  // each failure starts a pause
    return session->IsConnected() || hasAttemptFailed;
  });
  if (session->IsConnected()) co_await engine::Seconds(LoginTimeout);
  if (!session->IsReady() && hub.State() != SocialState::Maintenance) session->ReconnectLater();
}

// Requests the page with the server's health. Servers can use any format for it, so it isn't parsed, but only
// searched for the mark.
void SocialSession::CheckForMaintenance() {
  if (_hasCheckedMaintenance) return;
  _hasCheckedMaintenance = true;
  const auto onResponse = [self = engine::Ref(this)](const engine::HttpResponse& response) {
    const bool isClosed = response.IsSuccess() && response.Body.find(maintenanceMark) != response.Body.npos;
    if (self && isClosed) self->EnterMaintenance();
  };
  engine::Http::Current().Send(
      {.Url = Address("SocketHealthCheck"), .MaxBodySize = 64 * 1024, .OnDone = onResponse});
}

// Called when the server is down for maintenance. Closes the connection, but keeps the socket object, because
// SocialHelper would otherwise open a new connection.
void SocialSession::EnterMaintenance() {
  _hasCheckedMaintenance = false;
  _connectionState = ConnectionState::Maintenance;
  if (_socket) _socket->Close();
  CurrentSocialHelper.SwitchState(SocialState::Maintenance);
}

void SocialSession::OnApplicationResumed() {
  _hasCheckedMaintenance = false;
  RetryNow();
  // SocialState::Maintenance can also mean that the server has rejected the player's login. The connection is
  // then still open, but the game has to reconnect to log in again.
  const bool isRefused = CurrentSocialHelper.State() == SocialState::Maintenance;
  if (_socket && (_socket->IsClosed() || isRefused)) Reconnect();
}

// Reconnects if another of the player's devices has taken over the connection, but not if the server is down
// for maintenance.
void SocialSession::OnPageOpened() {
  RetryNow();
  if (_socket && _socket->IsClosed() && _connectionState != ConnectionState::Maintenance) Reconnect();
}

// --- Members ---

void SocialSession::ReportNewUser(bool isFounder) {
  using enum EventSender::NicknamePurpose;
  const int64_t created = std::exchange(NewUserId, 0);
  if (created && CurrentSocialUser && CurrentSocialUser->Id == created)
    EventSender::SendNickEvent(*CurrentSocialUser, isFounder ? CreateTeam : JoinTeam);
}

void SocialSession::AddOnlineUser(const SocialUser& user) {
  OnlineUsers.insert_or_assign(user.Id, user);
  CurrentSocialHelper.CurrentJoinedContainer->UpdateOnlineUserCounts();
}

void SocialSession::RemoveOnlineUser(int64_t userId) {
  OnlineUsers.erase(userId);
  CurrentSocialHelper.CurrentJoinedContainer->UpdateOnlineUserCounts();
}

void SocialSession::AddUserToTeam(const SocialUser& user) {
  if (!JoinedTeam) return;
  const auto [member, isNew] = JoinedTeam->Members.try_emplace(user.Id);
  const int score = member->second.CLScore;  // not contained in records of the teams server
  member->second = user;
  member->second.CLScore = score;
  if (!isNew) return;
  ++JoinedTeam->Count;
  ShowMembers();
  if (_membersWithoutScore.empty()) StartTask(RequestScoresLater(*this));
  _membersWithoutScore.insert_or_assign(user.Id, user);
}

// Requests the scores of new members after a few seconds, so that one request is enough for several members.
engine::Routine SocialSession::RequestScoresLater(engine::Ref<SocialSession> session) {
  co_await engine::Seconds(5);
  if (session) session->RequestScores(std::exchange(session->_membersWithoutScore, {}));
}

// Requests the league scores of the members who have reached the last level. The others aren't in the league.
void SocialSession::RequestScores(const std::map<int64_t, SocialUser>& members) {
  const int lastLevel = ServerInfoDataHelper::Instance()->MaxLevel;
  if (lastLevel <= 0) return;  // still unknown
  std::vector<int64_t> userIds;
  for (const auto& [id, member] : members)
    if (member.MaxLevelReached >= lastLevel) userIds.push_back(id);
  if (userIds.empty()) return;
  BackendCaller::Send<CLUserScoresCommand>(
      std::move(userIds), [self = engine::Ref(this)](const wire::ClUserScoresResponseMessage* response) {
        if (!self || !self->JoinedTeam) return;
        if (response) ApplyScores(*response, *self->JoinedTeam);
        self->CurrentSocialHelper.CurrentJoinedContainer->MyTeamTab->UpdateIfActive();
      });
}

void SocialSession::RemoveUserFromTeam(int64_t userId) {
  if (!JoinedTeam || !JoinedTeam->Members.erase(userId)) return;
  --JoinedTeam->Count;
  ShowMembers();
}

void SocialSession::ChangeManager(int64_t userId) {
  if (!JoinedTeam) return;
  JoinedTeam->Manager = userId;
  ShowMembers();
}

void SocialSession::ShowMembers() {
  JoinedContainer& page = *CurrentSocialHelper.CurrentJoinedContainer;
  page.UpdateOnlineUserCounts();
  page.UpdateOfflineUserCounts();
  page.MyTeamTab->UpdateIfActive();
}

}  // namespace game
