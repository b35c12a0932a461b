// The one connection to the teams server, and what is known over it.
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

// Connects, logs in, and moves to another host when the server wants it. Whatever the player sees of it goes
// through the hub, which owns the session. Requests are functions of the three modules:
//   session.TeamModule.RequestKick(userId);
class SocialSession : public engine::Object {
 public:
  explicit SocialSession(SocialHelper& helper);
  ~SocialSession() override;

  // Connects to the host of the player's team, or to any.
  void ConnectSmart();
  // Begins anew, for example as another player.
  void Reconnect();
  // Another host serves the player's wish. False, and nothing happens, when that is no name of a host: it
  // gets the player's token.
  bool ChangeHost(const std::string& host);
  // Ends the connection; ConnectSmart begins a new one.
  void Close();
  bool HasSocket() const { return _socket != nullptr; }
  // The player is back in the game.
  void OnApplicationResumed();
  // He has been for a few seconds only. A lost line is normal then.
  static bool JustAfterFocusIn();

  // Sends an event; nothing while not connected.
  void Emit(std::string_view event, const std::vector<engine::Value>& arguments = {});

  // All players share one address; set by the ping of the game server.
  static inline engine::PerRun<bool> SingleConnectionEndpoint{false};

  SocialHelper& CurrentSocialHelper;
  game::UserModule UserModule{*this};
  SocialTeamModule TeamModule{*this};
  SocialChatModule ChatModule{*this};

  bool IsConnected = false, IsAuthenticated = false;
  // Requests are heard.
  bool IsReady() const { return IsConnected && IsAuthenticated; }
  // The player at the teams server; none before the first nickname.
  std::optional<SocialUser> CurrentSocialUser;
  std::optional<Team> JoinedTeam;
  // Members who play now, by id.
  std::map<int64_t, SocialUser> OnlineUsers;
  // The host that the server named last.
  std::string LatestHost;

  // A member came online, went offline, came into the team, left it, or leads it now. The page follows.
  void AddOnlineUser(const SocialUser& user);
  void RemoveOnlineUser(int64_t userId);
  void AddUserToTeam(const SocialUser& user);
  void RemoveUserFromTeam(int64_t userId);
  void ChangeManager(int64_t userId);

 private:
  enum class ServerStatus { Unknown, Asked, Maintenance };

  std::string ChooseAddress();
  void Connect(const std::string& url);
  void CloseSocket();
  void OnConnect();
  void OnDisconnect();
  void OnError(engine::SocketError error, const std::string& why);
  static engine::Routine TakeBack(engine::Ref<SocialSession> session);
  static engine::Routine Monitor(engine::Ref<SocialSession> session);
  void CheckForMaintenance();
  void EnterMaintenance();
  void StartTraceroute();
  void ShowMembers();

  std::unique_ptr<engine::SocketIo> _socket;
  engine::RoutineHandle _monitor;
  int _errorCount = 0;  // since the last Connect
  std::string _lastError, _lastErrorMessage;
  bool _closing = false;  // by the session itself
  bool _changingHost = false;
  ServerStatus _status = ServerStatus::Unknown;
  int _reconnectCount = 0;  // since the last choice of any host
};

}  // namespace game
