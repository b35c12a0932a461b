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
  // The same when nobody waits for it: after a pause that grows until the server serves the player.
  void ReconnectLater();
  // The player wants something, and waits no longer for a pause to end.
  void TryNow();
  // Another host serves the player's wish. False, and nothing happens, when that is no name of a host: it
  // gets the player's token.
  bool ChangeHost(const std::string& host);
  // Ends the connection; ConnectSmart begins a new one.
  void Close();
  bool HasSocket() const { return _socket != nullptr; }
  bool IsConnected() const { return _line >= Line::Connected; }
  // Requests are heard.
  bool IsReady() const { return _line == Line::Ready; }
  // The server has taken the player's login.
  void LoggedIn();
  // The player has come back to the game, or to the page of the teams.
  void OnApplicationResumed();
  void OnPageOpened();
  // The player came back less than four seconds ago. Phones cut the connections of a game that was put away,
  // so one that turns out to be lost now is neither reported nor shown at once.
  static bool JustAfterFocusIn();

  // Sends an event; nothing while not connected.
  void Emit(std::string_view event, const std::vector<engine::Value>& arguments = {});

  // All players share one address; set by the ping of the game server.
  static inline engine::PerRun<bool> SingleConnectionEndpoint{false};

  SocialHelper& CurrentSocialHelper;
  game::UserModule UserModule{*this};
  SocialTeamModule TeamModule{*this};
  SocialChatModule ChatModule{*this};

  // The player at the teams server; none before the first nickname.
  std::optional<SocialUser> CurrentSocialUser;
  // The player who has just chosen the first nickname, by id. TellNewUser tells analytics of it with the
  // first team, whether that was founded or joined.
  int64_t JustCreatedUser = 0;
  void TellNewUser(bool founds);
  std::optional<Team> JoinedTeam;
  // Between tries to join the player's own team anew.
  engine::GrowingPause JoinPause;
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
  // How far the connection has come. The first three are of our own will: we have none, leave it for another
  // host, or leave a closed server alone until the player comes back to the game.
  enum class Line { None, ChangingHost, Maintenance, Connecting, Connected, Ready };

  void ConnectAnew();
  std::string ChooseAddress();
  void Connect(const std::string& url);
  void CloseSocket(Line next);
  void ForgetPlayer();
  void OnConnect();
  void OnDisconnect();
  void OnError(engine::SocketError error, const std::string& why);
  static engine::Routine TakeBack(engine::Ref<SocialSession> session);
  static engine::Routine Monitor(engine::Ref<SocialSession> session);
  void CheckForMaintenance();
  void EnterMaintenance();
  void StartTraceroute();
  void ShowMembers();
  static engine::Routine AskForScores(engine::Ref<SocialSession> session);

  const std::shared_ptr<engine::GrowingPause> _pause = std::make_shared<engine::GrowingPause>();
  std::unique_ptr<engine::SocketIo> _socket;
  engine::RoutineHandle _monitor;
  int _errorCount = 0;  // since the last Connect
  std::string _lastError, _lastErrorMessage;
  Line _line = Line::None;
  bool _askedForMaintenance = false;          // since the server was heard last, or the player came back
  int _reconnectCount = 0;                    // since the last choice of any host
  std::map<int64_t, SocialUser> _newMembers;  // whose scores are about to be asked for
};

}  // namespace game
