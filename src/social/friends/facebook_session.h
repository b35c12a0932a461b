// The player at Facebook: who has signed in, and what Facebook tells about him and his friends.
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

// Proves who has signed in. Its text goes to Facebook and to the game server, and nowhere else.
struct FacebookToken {
  std::string Text;
  std::string UserId;
  int64_t Expires = 0;  // in Unix seconds; 0 when that isn't known
};

// What came back from Facebook.
struct FacebookAnswer {
  engine::Value Result;
  std::string Error;
  bool Cancelled = false;
};

// An invitation, for example.
struct FacebookRequest {
  std::string Title, Message;
  std::vector<std::string> To;  // Facebook ids
  std::string Data;
};

// Facebook's own windows, which only the platform can open. Each answer comes on the main thread.
class FacebookWindows {
 public:
  virtual ~FacebookWindows() = default;
  // Lets the player sign in and allow what the game wants to know; none when he didn't. Once the game has
  // been put away for it and is back, the answer has 5 seconds.
  using SignedIn = std::function<void(std::optional<FacebookToken>)>;
  virtual void SignIn(std::vector<std::string> permissions, SignedIn done) = 0;
  // Gets a token that lasts longer, without asking.
  virtual void Refresh(const FacebookToken& token, SignedIn done) = 0;
  // Asks the player whether to send it.
  virtual void Send(FacebookRequest request, std::function<void(const FacebookAnswer&)> done) = 0;
};

// Lasts for the run of the game. Who is connected with Facebook is signed in from the start.
class FacebookSession : public engine::Object, public engine::SingleInstance<FacebookSession> {
 public:
  using Done = std::function<void(const FacebookAnswer&)>;

  FacebookSession();

  // Whether one can sign in at all: the game has its number there, and somebody opens the windows.
  static bool IsAvailable();
  std::shared_ptr<FacebookWindows> Windows;

  bool IsLoggedIn() const { return CurrentAccessToken().has_value(); }
  // Who has signed in, or none.
  std::optional<FacebookToken> CurrentAccessToken() const;

  // `done` hears whether the player gave up. Without windows that is so at once; it hears nothing once
  // another try has begun, or LogOut has ended this one.
  void LogIn(std::vector<std::string> permissions, std::function<void(bool cancelled)> done);
  void RefreshCurrentAccessToken(std::function<void()> done);
  // What was asked for before is answered with an error.
  void LogOut();

  // Asks for something ("/me?fields=name").
  void Get(std::string_view path, Done done);
  void Send(FacebookRequest request, Done done);

 private:
  void TakeToken(const std::optional<FacebookToken>& token);

  std::optional<FacebookToken> _token;  // of who has signed in during this run
  int _logins = 0;  // with the logouts: what was asked for before the last one comes too late
};

}  // namespace game
