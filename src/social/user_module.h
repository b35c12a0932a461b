// Who the player is at the teams server.
#pragma once

#include <string>

#include "engine/value.h"
#include "social/base_module.h"

namespace game {

class UserModule : public BaseModule {
 public:
  explicit UserModule(SocialSession& session) : BaseModule(session) {}
  // Takes its events from a new connection.
  void Listen(engine::SocketIo& socket);

  // The player chose a nickname, and becomes known there: the session then has its CurrentSocialUser, or the
  // player is told to try again.
  void RequestCreateUser(const std::string& nickname);
  // The answer isn't there yet.
  bool WaitingCreateUser = false;
  // Tells the level, when the server knows a lower one.
  void RequestUpdateMaxLevel();

  // What teams know as the player's level: the one to be won next.
  static int SocialLevel();

 private:
  void OnDoAuthenticate();
  void OnDoAuthenticateResult(const engine::Value& arguments);
  void OnResponseCreateUser(const SocialReply& reply);
  void EnterPage();

  bool _doubted = false;  // the last login was without a user, though he is in a team
};

}  // namespace game
