// Logs the player in to the teams server.
#pragma once

#include <string>

#include "engine/value.h"
#include "social/base_module.h"

namespace game {

class UserModule : public BaseModule {
 public:
  explicit UserModule(SocialSession& session) : BaseModule(session) {}
  // Subscribes to the events of a new connection.
  void RegisterHandlers(engine::SocketIo& socket);

  // Creates the player on the teams server with the chosen nickname. On success, sets the session's
  // CurrentSocialUser. Otherwise, tells the player to try again.
  void RequestCreateUser(const std::string& nickname);
  // Whether the response to RequestCreateUser is still pending.
  bool WaitingCreateUser = false;
  // Sends the player's level if the server has a lower one.
  void RequestUpdateMaxLevel();

  // Returns the player's level as shown in teams: the first level that they haven't won yet.
  static int SocialLevel();

 private:
  void OnDoAuthenticate();
  void OnDoAuthenticateResult(const engine::Value& arguments);
  bool ReadUser(const engine::Value& record);
  void OnResponseCreateUser(const SocialReply& reply);
  void FinishLogin();

  // Whether the last login returned no record of the player, although they are in a team.
  bool _wasRecordMissing = false;
};

}  // namespace game
