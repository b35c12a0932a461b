// Connecting the game with Facebook, and leaving it.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "data/held_coins.h"
#include "engine/per_run.h"

namespace game {

// What is shown after a login or logout.
enum class FacebookDialogRequest {
  None,
  LoginInOk,
  LoginFailed,
  LogOutOk,
  LogoutFailed,
  AskLife,
  NoSceneLoad,         // stays where the player is, and tells him there
  NoSceneLoadNoDialog  // stays there
};

struct LoginUtils {
  static inline engine::PerRun<bool> LoginInprogress{false};

  // What the map has to tell the player when it opens next, and the coins that go with it.
  struct News {
    FacebookDialogRequest Event = FacebookDialogRequest::None;
    HeldCoins WelcomeCoins{};
    std::string Referrer{};  // where a login began that can be tried again
  };
  static void TellOnMap(News news);
  static bool HasNews() { return *_news != nullptr; }
  static News TakeNews();

  // Where a login begins, for analytics. One that is tried again counts for where the first try began.
  static constexpr const char *FbConnectFromPopup = "popup", *FbConnectFromSettings = "settings",
                              *FbConnectFromLeaderboard = "leaderboard",
                              *FbConnectFromPrelevel = "prelevel_leaderboard",
                              *FbConnectFromLevel = "levelcompleted_leaderboard";

  // Lets the player sign in, and connects his account with the one at Facebook; that may bring him another
  // account, with its map. Behind the loading screen; the player is told how it ended, and so is
  // `resultFeedBack`. Nothing is lost: all progress is at the game server before.
  using Feedback = std::function<void(bool success)>;
  static void StartLogin(const std::string& referrer, FacebookDialogRequest afterLoginDialogRequest,
                         Feedback resultFeedBack = {});
  // Leaves Facebook and the account that belongs to it, and goes back to the one that waited. As with the
  // login, nothing is lost: an account that isn't connected waits from then on.
  static void StartLogout();
  // Facebook doesn't know the player any more: the connection ends, the account and its progress stay.
  static void SoftLogout();

 private:
  // A login or logout on its way. The account is the one of before.
  struct Attempt {
    std::string Referrer{};
    FacebookDialogRequest After = FacebookDialogRequest::None;
    Feedback Tell{};
    int MaxLevelBefore = 0;
    std::string UserIdBefore{}, FacebookIdBefore{};
  };

  static bool IsOffline();
  static Attempt Begin();
  static void Connect(const Attempt& attempt);
  static void Succeed(const Attempt& attempt, bool accountChanged, int welcomeCoins);
  static void GoBack(const Attempt& attempt);
  static void Fail(const Attempt& attempt);
  static void LogOut(const Attempt& attempt);
  static void LoggedOut(const Attempt& attempt);
  static void LogoutFailed(const Attempt& attempt);

  static inline engine::PerRun<std::shared_ptr<News>> _news;
};

}  // namespace game
