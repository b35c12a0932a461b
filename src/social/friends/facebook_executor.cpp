#include "social/friends/facebook_executor.h"

#include <memory>
#include <utility>

#include "data/user_id_helper.h"
#include "engine/clock.h"
#include "engine/loop.h"
#include "shell/focus.h"
#include "shell/log_manager.h"
#include "shell/task.h"
#include "social/friends/login_utils.h"

namespace game {
namespace {

// Time limits in seconds for signing in, for a response after the player has returned to the game, and for
// renewing the token. The token is renewed if it expires within `ExpiryMargin` seconds.
constexpr double LoginTimeout = 180, ResumeTimeout = 5, RefreshTimeout = 3;
constexpr int64_t ExpiryMargin = 60;

// Returns the game time, which stands still while the player signs in outside the game. So signing in doesn't
// count towards the time limits.
double Now() { return engine::Loop::Instance()->Now(); }

bool IsExpiring(const FacebookToken& token) {
  return token.ExpiresAt > 0 && token.ExpiresAt - engine::Clock::Current().UtcSeconds() < ExpiryMargin;
}

// Returns whether Facebook says that the player's token is no longer valid.
bool IsInvalidToken(const FacebookResponse& response) {
  const engine::Value& error = response.Result["error"];
  return (error["type"].AsString() == "OAuthException" && error["code"].AsNumber() == 190) ||
         response.Error.find("facebookErrorCode: 190") != std::string::npos;
}

// Waits for a response from Facebook, but for at most `seconds`. If the player has left the game and
// returned, the response has to arrive soon.
engine::Wait ResponseOrTimeout(std::shared_ptr<const bool> hasResponse, double seconds) {
  return engine::Until([hasResponse, focusedBefore = *LastTimeFocused, end = Now() + seconds] {
    const double focusedAt = *LastTimeFocused;
    const bool hasReturned = focusedAt != focusedBefore;
    return *hasResponse || Now() >= end || (hasReturned && Now() >= focusedAt + ResumeTimeout);
  });
}

engine::Routine SignIn() {
  const auto hasResponse = std::make_shared<bool>(false);
  FacebookSession::Instance()->LogIn({"public_profile", "user_friends"}, [hasResponse](bool cancelled) {
    LogManager::Debug(LogTags::FacebookHelper, "Facebook login finished. Cancelled:{0}", cancelled);
    *hasResponse = true;
  });
  co_await ResponseOrTimeout(hasResponse, LoginTimeout);
  if (!*hasResponse) FacebookSession::Instance()->LogOut();  // ignores a sign-in that is completed later
}

engine::Routine RefreshToken() {
  const auto hasResponse = std::make_shared<bool>(false);
  FacebookSession::Instance()->RefreshCurrentAccessToken([hasResponse] { *hasResponse = true; });
  co_await ResponseOrTimeout(hasResponse, RefreshTimeout);
}

}  // namespace

void FacebookExecutor::Execute(std::function<void(bool)> action) {
  const FacebookSession& session = *FacebookSession::Instance();
  if (session.IsLoggedIn() || !FacebookSession::IsAvailable()) return action(session.IsLoggedIn());
  StartTask(LogIn(std::move(action)), LifeTime::App);
}

engine::Routine FacebookExecutor::LogIn(std::function<void(bool)> action) {
  co_await engine::Until([] { return !_loginIsInProgress; });
  _loginIsInProgress = true;
  const FacebookSession* session = FacebookSession::Instance();
  if (!session->IsLoggedIn()) co_await SignIn();  // unless an earlier login has succeeded in the meantime
  if (session->IsLoggedIn() && IsExpiring(*session->CurrentAccessToken())) co_await RefreshToken();
  _loginIsInProgress = false;
  action(session->IsLoggedIn());
}

// Requests the player's name from Facebook and stores it.
void FacebookExecutor::SetName() {
  if (!UserIdHelper::Instance()->FacebookName.empty() || !FacebookSession::Instance()->IsLoggedIn()) return;
  FacebookSession::Instance()->Get("/me?fields=name", [](const FacebookResponse& response) {
    const std::string& name = response.Result["name"].AsString();
    if (!response.Error.empty() || name.empty()) {
      ProcessError(response);
      return LogManager::Warning(LogTags::FacebookExecutor, "Can not retrieve user name");
    }
    UserIdHelper::Instance()->FacebookName = name;
    UserIdHelper::Instance()->WriteToDb();
  });
}

void FacebookExecutor::ProcessError(const FacebookResponse& response) {
  if (response.Error.empty() || !UserIdHelper::Instance()->IsConnectedToFb()) return;
  LogManager::Debug(LogTags::FacebookExecutor, "ProcessError Error:{0}", response.Error);
  if (!IsInvalidToken(response)) return;
  LogManager::Warning(LogTags::LoginUtils, "Facebook id invalidated. Do soft logout");
  LoginUtils::SoftLogout();
}

}  // namespace game
