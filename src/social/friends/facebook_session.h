// The player's Facebook account: signing in, and requests about the player and their friends.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/object.h"
#include "engine/per_run.h"
#include "engine/value.h"

namespace game {

// Token of the player who has signed in. Its text must be sent only to Facebook and the game server.
struct FacebookToken {
  std::string Text;
  std::string UserId;
  int64_t ExpiresAt = 0;  // in Unix seconds; 0 if unknown
};

// Result of a request to Facebook. `Error` is empty if the request succeeded or was cancelled.
struct FacebookResponse {
  engine::Value Result;
  std::string Error;
  bool Cancelled = false;
};

// A request to friends, for example an invitation.
struct FacebookRequest {
  std::string Title, Message;
  std::vector<std::string> Recipients;  // Facebook ids
  std::string Data;
};

// Interface for opening Facebook's own windows, which each platform implements. Callbacks run on the main
// thread.
class FacebookSdk {
 public:
  virtual ~FacebookSdk() = default;
  // Asks the player to sign in and to grant the permissions. `onDone` receives no token if they refuse. If
  // this sends the game to the background, `onDone` has to be called within 5 seconds after the game returns.
  using TokenCallback = std::function<void(std::optional<FacebookToken>)>;
  virtual void SignIn(std::vector<std::string> permissions, TokenCallback onDone) = 0;
  // Requests a token that lasts longer, without asking the player.
  virtual void Refresh(const FacebookToken& token, TokenCallback onDone) = 0;
  // Asks the player for confirmation, then sends the request.
  virtual void Send(FacebookRequest request, std::function<void(const FacebookResponse&)> onDone) = 0;
};

// Signs the player in to Facebook, and sends requests to it. The instance exists for the whole run of the
// game. If the player's account is connected to Facebook, the player is signed in from the start.
class FacebookSession : public engine::Object, public engine::SingleInstance<FacebookSession> {
 public:
  using Callback = std::function<void(const FacebookResponse&)>;

  FacebookSession();

  // Returns whether players can sign in at all. This requires the game's Facebook app id, the address of
  // Facebook's server, and `Sdk`.
  static bool IsAvailable();
  std::shared_ptr<FacebookSdk> Sdk;

  bool IsLoggedIn() const { return CurrentAccessToken().has_value(); }
  // Returns the token of the player who has signed in, or none.
  std::optional<FacebookToken> CurrentAccessToken() const;

  // Opens the sign-in window. `cancelled` is also true if signing in isn't possible. `onDone` isn't called if
  // another login or a logout comes first.
  void LogIn(std::vector<std::string> permissions, std::function<void(bool cancelled)> onDone);
  void RefreshCurrentAccessToken(std::function<void()> onDone);
  // Signs the player out. Pending Get requests fail with an error.
  void LogOut();

  // Requests data by its path ("/me?fields=name").
  void Get(std::string_view path, Callback onDone);
  void Send(FacebookRequest request, Callback onDone);

 private:
  void StoreToken(const std::optional<FacebookToken>& token);

  std::optional<FacebookToken> _token;  // of a player who has signed in during this run
  int _loginGeneration = 0;  // number of logins and logouts; responses to older requests are ignored
};

}  // namespace game
