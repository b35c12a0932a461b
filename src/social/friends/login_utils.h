// Facebook login and logout. Both can switch the game to another account.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "data/held_coins.h"
#include "engine/per_run.h"

namespace game {

// What to show after a login or logout.
enum class FacebookDialogRequest {
  None,
  LoginInOk,
  LoginFailed,
  LogOutOk,
  LogoutFailed,
  AskLife,
  NoSceneLoad,         // stays in the current scene and shows a dialog there
  NoSceneLoadNoDialog  // stays in the current scene
};

struct LoginUtils {
  static inline engine::PerRun<bool> LoginInprogress{false};

  // Result of a login or logout. It is shown, together with the welcome coins, the next time the map opens.
  struct LoginResult {
    FacebookDialogRequest Event = FacebookDialogRequest::None;
    HeldCoins WelcomeCoins{};
    std::string Referrer{};  // where a failed login was started, for a retry
  };
  static void ShowWhenMapOpens(LoginResult result);
  static bool HasPendingResult() { return *_pendingResult != nullptr; }
  static LoginResult TakePendingResult();

  // Places where a login can start, for analytics. A retry reports the place of the first attempt.
  static constexpr const char *FbConnectFromPopup = "popup", *FbConnectFromSettings = "settings",
                              *FbConnectFromLeaderboard = "leaderboard",
                              *FbConnectFromPrelevel = "prelevel_leaderboard",
                              *FbConnectFromLevel = "levelcompleted_leaderboard";

  // Asks the player to sign in, then connects their account to Facebook. If another account is already
  // connected to this Facebook user, the game switches to that account and reloads the map. Before that, it
  // sends the progress of the old account to the game server, so that none is lost.
  using ResultCallback = std::function<void(bool success)>;
  static void StartLogin(const std::string& referrer, FacebookDialogRequest showAfterLogin,
                         ResultCallback onResult = {});
  // Logs out of Facebook and switches to a guest account that was used before, or to a new account if there
  // is none. No progress is lost. Also called for players who aren't connected to Facebook: their current
  // account is added to the guest accounts, so that they can return to it.
  static void StartLogout();
  // Disconnects the account from Facebook, but keeps its progress. Called when Facebook no longer accepts the
  // player's token, or when the game server has rejected the account.
  static void SoftLogout();

 private:
  // A login or logout in progress, with data about the account that was used before.
  struct Attempt {
    std::string Referrer{};
    FacebookDialogRequest DialogRequest = FacebookDialogRequest::None;
    ResultCallback OnResult{};
    int MaxLevelBefore = 0;
    std::string UserIdBefore{}, FacebookIdBefore{};
  };

  static bool WarnIfOffline();
  static bool WarnIfLoginImpossible();
  static Attempt BeginAttempt();
  static void SendProgress(const Attempt& attempt);
  static void Connect(const Attempt& attempt);
  static void Succeed(const Attempt& attempt, bool accountChanged, int welcomeCoins);
  static void FailAndReturnToMap(const Attempt& attempt);
  static void Fail(const Attempt& attempt);
  static void LogOut(const Attempt& attempt);
  static void FinishLogout(const Attempt& attempt);
  static void LogoutFailed(const Attempt& attempt);

  static inline engine::PerRun<std::shared_ptr<LoginResult>> _pendingResult;
};

}  // namespace game
