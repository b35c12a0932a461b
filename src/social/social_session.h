// The connection to the teams server, and the data received through it.
#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/object.h"
#include "engine/per_run.h"
#include "engine/routine.h"
#include "engine/socket_io.h"
#include "social/social_chat_module.h"
#include "social/social_team_module.h"
#include "social/social_user.h"
#include "social/team.h"
#include "social/user_module.h"

namespace game {

class SocialHelper;

// Logs in to the teams server, and switches to another host if the server demands it. Reports its state to
// SocialHelper, which owns the session and controls the team page. To send a request, call a function of one
// of the modules:
//   session.TeamModule.RequestKick(userId);
class SocialSession : public engine::Object {
 public:
  explicit SocialSession(SocialHelper& helper);
  ~SocialSession() override;

  // Connects to the host of the player's team, or to a random one.
  void ConnectSmart();
  // Closes the connection and opens a new one, for example for another account.
  void Reconnect();
  // Same as Reconnect, but waits before connecting. The pauses grow until the server accepts a login.
  void ReconnectLater();
  // Ends the current pauses between attempts to connect and to rejoin the team. Called, for example, when the
  // player is waiting.
  void RetryNow();
  // Connects to the host to which the server has redirected the game. Returns false and does nothing if
  // `host` isn't a plain host name.
  bool ChangeHost(const std::string& host);
  // Closes the connection; ConnectSmart opens a new one.
  void Close();
  bool HasSocket() const { return _socket != nullptr; }
  bool IsConnected() const { return _connectionState >= ConnectionState::Connected; }
  // Whether the player is logged in, so that requests can be sent.
  bool IsReady() const { return _connectionState == ConnectionState::Ready; }
  // Called when the server has accepted the login.
  void OnLoggedIn();
  // Called when the player returns to the game, and when they open the team page. Both functions reconnect if
  // the server has closed the connection.
  void OnApplicationResumed();
  void OnPageOpened();
  // Returns whether the player returned to the game less than four seconds ago. A connection loss during
  // this time is normal, because phones close the connections of games in the background.
  static bool JustAfterFocusIn();

  // Sends an event. Does nothing without a connection.
  void Emit(std::string_view event, const std::vector<engine::Value>& arguments = {});

  // Whether the teams server has a single address. If not, each of its hosts has its own address, and the
  // game chooses one of them. Set when the game server responds to a ping.
  static inline engine::PerRun<bool> SingleConnectionEndpoint{false};

  SocialHelper& CurrentSocialHelper;
  game::UserModule UserModule{*this};
  SocialTeamModule TeamModule{*this};
  SocialChatModule ChatModule{*this};

  // The player's record on the teams server; none before the login, or if they haven't chosen a nickname yet.
  std::optional<SocialUser> CurrentSocialUser;
  // Id of a player who has just chosen their first nickname, or 0. ReportNewUser reports them to analytics
  // when they create or join their first team.
  int64_t NewUserId = 0;
  void ReportNewUser(bool isFounder);
  std::optional<Team> JoinedTeam;
  // Pause between attempts to rejoin the player's own team.
  engine::RetryBackoff JoinBackoff;
  // Members who are online, by id.
  std::map<int64_t, SocialUser> OnlineUsers;
  // Host to which the server last redirected the game.
  std::string LatestHost;

  // Called when a member goes online or offline, joins or leaves the team, or becomes its leader. Each of
  // these functions also updates the team page.
  void AddOnlineUser(const SocialUser& user);
  void RemoveOnlineUser(int64_t userId);
  void AddUserToTeam(const SocialUser& user);
  void RemoveUserFromTeam(int64_t userId);
  void ChangeManager(int64_t userId);
  // Requests the champions league scores of these members, then updates the member list.
  void RequestScores(const std::map<int64_t, SocialUser>& members);

 private:
  // State of the connection. None, ChangingHost and Maintenance are set when the session itself closes the
  // connection. After Maintenance, the session reconnects when the player returns to the game, or when the
  // phone is back online after losing its internet connection.
  enum class ConnectionState { None, ChangingHost, Maintenance, Connecting, Connected, Ready };

  void ReopenConnection();
  std::string ChooseAddress();
  static std::string SharedAddress();
  void Connect(const std::string& url);
  void CloseSocket(ConnectionState next);
  void ClearPlayerData();
  void OnConnect();
  void OnDisconnect();
  void ReportLostConnection() const;
  void OnError(engine::SocketError error, const std::string& why);
  void ReportFailedConnection() const;
  static engine::Routine ReclaimConnection(engine::Ref<SocialSession> session);
  static engine::Routine MonitorConnection(engine::Ref<SocialSession> session);
  void CheckForMaintenance();
  void EnterMaintenance();
  void StartTraceroute();
  void ShowMembers();
  static engine::Routine RequestScoresLater(engine::Ref<SocialSession> session);

  const std::shared_ptr<engine::RetryBackoff> _connectBackoff = std::make_shared<engine::RetryBackoff>();
  std::unique_ptr<engine::SocketIo> _socket;
  engine::RoutineHandle _monitor;
  int _errorCount = 0;  // since the last Connect
  std::string _lastError, _lastErrorMessage;
  ConnectionState _connectionState = ConnectionState::None;
  bool _hasCheckedMaintenance = false;  // since the last connection, or since the player returned
  int _reconnectCount = 0;              // since a random host was last chosen
  std::map<int64_t, SocialUser> _membersWithoutScore;  // members whose scores will be requested soon
};

}  // namespace game
