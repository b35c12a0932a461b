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
  int64_t Expires = 0;  // in Unix seconds; 0 if unknown
};

// A response from Facebook.
struct FacebookAnswer {
  engine::Value Result;
  std::string Error;
  bool Cancelled = false;
};

// A request to friends, for example an invitation.
struct FacebookRequest {
  std::string Title, Message;
  std::vector<std::string> To;  // Facebook ids
  std::string Data;
};

// Facebook's own windows, which each platform implements. Callbacks run on the main thread.
class FacebookWindows {
 public:
  virtual ~FacebookWindows() = default;
  // Asks the player to sign in and to grant the permissions. `done` gets no token if they refuse. If this
  // sends the game to the background, `done` has to be called within 5 seconds after the game returns.
  using SignedIn = std::function<void(std::optional<FacebookToken>)>;
  virtual void SignIn(std::vector<std::string> permissions, SignedIn done) = 0;
  // Requests a token that lasts longer, without asking the player.
  virtual void Refresh(const FacebookToken& token, SignedIn done) = 0;
  // Asks the player for confirmation, then sends the request.
  virtual void Send(FacebookRequest request, std::function<void(const FacebookAnswer&)> done) = 0;
};

// Exists for the whole run of the game. A player who is connected with Facebook is signed in from the start.
class FacebookSession : public engine::Object, public engine::SingleInstance<FacebookSession> {
 public:
  using Done = std::function<void(const FacebookAnswer&)>;

  FacebookSession();

  // Returns whether players can sign in at all. This requires the game's id at Facebook, Facebook's address,
  // and `Windows`.
  static bool IsAvailable();
  std::shared_ptr<FacebookWindows> Windows;

  bool IsLoggedIn() const { return CurrentAccessToken().has_value(); }
  // Returns the token of the player who has signed in, or none.
  std::optional<FacebookToken> CurrentAccessToken() const;

  // Opens the sign-in window. `done` receives whether the player has cancelled. If signing in isn't possible,
  // it is called at once with true. `done` isn't called if another login or LogOut comes first.
  void LogIn(std::vector<std::string> permissions, std::function<void(bool cancelled)> done);
  void RefreshCurrentAccessToken(std::function<void()> done);
  // Signs the player out. Pending requests fail with an error.
  void LogOut();

  // Requests data by its path ("/me?fields=name").
  void Get(std::string_view path, Done done);
  void Send(FacebookRequest request, Done done);

 private:
  void TakeToken(const std::optional<FacebookToken>& token);

  std::optional<FacebookToken> _token;  // of a player who has signed in during this run
  int _logins = 0;  // number of logins and logouts; responses to older requests are ignored
};

}  // namespace game
