#include "social/friends/login_utils.h"

#include <utility>

#include "analytics/event_sender.h"
#include "backend/account_commands.h"
#include "backend/backend_caller.h"
#include "backend/game_reloader.h"
#include "backend/network_helper.h"
#include "backend/sync_full_command.h"
#include "data/database_manager.h"
#include "data/inventory_helper.h"
#include "data/level_helper.h"
#include "data/reset_manager.h"
#include "data/transaction.h"
#include "data/user_id_change_listener.h"
#include "data/user_id_helper.h"
#include "engine/guard.h"
#include "league/champions_league_helper.h"
#include "shell/constants.h"
#include "shell/log_manager.h"
#include "social/friends/facebook_dialogs.h"
#include "social/friends/facebook_executor.h"
#include "social/friends/facebook_image_utils.h"
#include "social/friends/fb_friends_manager.h"
#include "social/friends/fb_images_manager.h"
#include "social/social_helper.h"
#include "ui/dialog_library.h"
#include "ui/dialog_manager.h"
#include "ui/tessary_scene_manager.h"
#include "ui/toast_manager.h"

namespace game {
namespace {

// The player's level for analytics. In the league, it is the stage as a negative number.
int AnalyticsLevel() {
  const int stage = ChampionsLeagueHelper::CurrentStage();
  return stage > 0 ? -stage : LevelHelper::Instance()->GetHighestLevelUserWon() + 1;
}

void HideLoading(std::function<void()> onComplete = {}) {
  if (auto* screen = LoadingScreenDisplayer::Instance())
    screen->StartFadeOut(std::move(onComplete), true);
  else if (onComplete)
    onComplete();
}

// Switches to the next guest account, if there is one. If the current account isn't connected to Facebook,
// adds it to the guest accounts, so that the player can return to it.
void SwitchToGuestAccount() {
  UserIdHelper& player = *UserIdHelper::Instance();
  const int64_t guestBefore = player.IsConnectedToFb() ? 0 : player.UserId;
  const std::string token = player.Token;
  const int level = LevelHelper::Instance()->GetHighestLevelUserWon();
  Transaction changes(*DatabaseManager::Instance());
  ResetManager::Instance()->ResetAll();
  player.LoadOldUser();
  if (guestBefore > 0) player.AddOldUser(guestBefore, token, level);
  if (player.UserId == 0) InventoryHelper::Instance()->SetInitialValues();
  changes.Commit();
}

// Shows a dialog while the loading screen fades out, so the dark overlay behind the dialog appears at once.
template <class T>
T* ShowDialog(const char* name) {
  if (auto* library = DialogLibrary::Instance()) library->ShowDialogBackgroundFast();
  return DialogManager::Instance()->ShowDialog<T>(name);
}

}  // namespace

bool LoginUtils::WarnIfOffline() {
  if (NetworkHelper::IsThereConnection()) return false;
  DialogManager::Instance()->ShowDialog("NoConnectionDialog");
  return true;
}

bool LoginUtils::WarnIfLoginImpossible() {
  if (FacebookSession::IsAvailable()) return WarnIfOffline();
  ToastManager::ShowTerm("ComingSoon");
  return true;
}

LoginUtils::Attempt LoginUtils::BeginAttempt() {
  TessarySceneManager::ShowLoading(LoadingType::FacebookLoading);
  const UserIdHelper& player = *UserIdHelper::Instance();
  return {.MaxLevelBefore = AnalyticsLevel(),
          .UserIdBefore = std::to_string(player.UserId),
          .FacebookIdBefore = player.FacebookId};
}

// --- Result of a login or logout ---

void LoginUtils::ShowWhenMapOpens(LoginResult result) {
  _pendingResult = std::make_shared<LoginResult>(std::move(result));
}

LoginUtils::LoginResult LoginUtils::TakePendingResult() {
  const std::shared_ptr<LoginResult> result = std::exchange(*_pendingResult, nullptr);
  return result ? std::move(*result) : LoginResult();
}

// --- Login ---

void LoginUtils::StartLogin(const std::string& referrer, FacebookDialogRequest showAfterLogin,
                            ResultCallback onResult) {
  if (LoginInprogress) return;
  if (WarnIfLoginImpossible()) {
    if (onResult) onResult(false);
    return;
  }
  Attempt attempt = BeginAttempt();
  attempt.Referrer = referrer;
  attempt.DialogRequest = showAfterLogin;
  attempt.OnResult = std::move(onResult);
  LoginInprogress = true;
  // If the player is signed in to Facebook but their account isn't connected, they may have used the wrong
  // Facebook account. So they have to sign in again.
  if (!UserIdHelper::Instance()->IsConnectedToFb()) FacebookSession::Instance()->LogOut();
  LogManager::Debug(LogTags::LoginUtils, "Facebook Login Started");
  FacebookExecutor::Execute([attempt](bool isLoggedIn) {
    LogManager::Debug(LogTags::FacebookHelper, "Facebook Login Result:{0}", isLoggedIn);
    if (isLoggedIn)
      SendProgress(attempt);
    else
      Fail(attempt);
  });
}

// Sends the account's progress to the game server before the login can switch to another account.
void LoginUtils::SendProgress(const Attempt& attempt) {
  SyncFullCommand::SendAllProgress([attempt](bool success) {
    if (success)
      Connect(attempt);
    else
      Fail(attempt);
  });
}

void LoginUtils::Connect(const Attempt& attempt) {
  const std::optional<FacebookToken> token = FacebookSession::Instance()->CurrentAccessToken();
  BackendCaller::Send<ConnectToFacebookCommand>(
      token ? token->Text : "", [attempt](bool success, bool accountChanged, int welcomeCoins) {
        LogManager::Debug(LogTags::LoginUtils, "Facebook attempt resulted: {0} (Sync: {1})", success,
                          accountChanged);
        if (!success) return Fail(attempt);
        if (!accountChanged) return Succeed(attempt, false, welcomeCoins);
        SyncFullCommand::FetchAccountProgress([attempt](bool isAccountAccepted) {
          if (isAccountAccepted)
            Succeed(attempt, true, 0);
          else
            FailAndReturnToMap(attempt);
        });
      });
}

// Completes a successful login and shows the result. If the account has changed, the map is always loaded,
// because the current scene belongs to the old account.
void LoginUtils::Succeed(const Attempt& attempt, bool accountChanged, int welcomeCoins) {
  using enum FacebookDialogRequest;
  LoginInprogress = false;
  HeldCoins coins(welcomeCoins);
  if (attempt.OnResult) attempt.OnResult(true);
  EventSender::SendFacebookConnectEvent(attempt.MaxLevelBefore, attempt.UserIdBefore, attempt.Referrer);
  const bool canKeepScene =
      attempt.DialogRequest == NoSceneLoad || attempt.DialogRequest == NoSceneLoadNoDialog;
  if (!canKeepScene || accountChanged) {
    // The map has no dialog for requests to keep the scene, so it shows the usual one.
    ShowWhenMapOpens({canKeepScene ? LoginInOk : attempt.DialogRequest, std::move(coins)});
    return TessarySceneManager::Load(Scenes::Map);
  }
  if (attempt.DialogRequest == NoSceneLoadNoDialog) return HideLoading();  // the coins are counted at once
  HideLoading([coins = std::make_shared<HeldCoins>(std::move(coins))] {
    if (auto* dialog =
            DialogManager::Instance()->ShowDialog<FacebookConnectedDialog>("FacebookConnectedDialog"))
      dialog->WelcomeCoins = std::move(*coins);
  });
}

// Ends a failed login by loading the map, which then tells the player about the failure. Called if the
// player's level has changed since the map was loaded, or if the login has switched to an account that the
// server rejects.
void LoginUtils::FailAndReturnToMap(const Attempt& attempt) {
  LoginInprogress = false;
  if (attempt.OnResult) attempt.OnResult(false);
  ShowWhenMapOpens({.Event = FacebookDialogRequest::LoginFailed, .Referrer = attempt.Referrer});
  TessarySceneManager::Load(Scenes::Map);
}

void LoginUtils::Fail(const Attempt& attempt) {
  if (GameReloader::IsMapOutdated()) return FailAndReturnToMap(attempt);
  LoginInprogress = false;
  HideLoading();
  if (attempt.OnResult) attempt.OnResult(false);
  if (auto* dialog = ShowDialog<FacebookNotConnectedDialog>("FacebookConnectFailedDialog"))
    dialog->Referrer = attempt.Referrer;  // for a retry
}

// --- Logout ---

void LoginUtils::StartLogout() {
  if (WarnIfOffline()) return;
  const Attempt attempt = BeginAttempt();
  // If there is a guest account to return to, contacts the server even if there is no progress to send. The
  // guest account's progress has to be loaded next, so the logout fails if the server can't be reached.
  const bool hasGuestAccount = UserIdHelper::Instance()->OldUserId() != 0;
  SyncFullCommand::SendAllProgress(
      [attempt](bool success) {
        if (success)
          LogOut(attempt);
        else
          LogoutFailed(attempt);
      },
      hasGuestAccount);
}

void LoginUtils::LogoutFailed(const Attempt& attempt) {
  if (GameReloader::IsMapOutdated()) GameReloader::ReloadMap();  // after the player has seen the message
  if (attempt.FacebookIdBefore.empty()) return HideLoading([] { ToastManager::ShowTerm("Error_TryAgain"); });
  HideLoading();
  ShowDialog<Dialog>("FacebookLogoutFailedDialog");
}

void LoginUtils::LogOut(const Attempt& attempt) {
  if (!engine::RunGuarded("LoginUtils", SwitchToGuestAccount)) return LogoutFailed(attempt);
  FacebookSession::Instance()->LogOut();
  UserIdChangeListener::UserIdChanged();
  SocialHelper::RefreshUser();
  UserIdHelper::Instance()->PushTagChanged(Constants::PushFBTag, "");
  const bool isNewAccount = UserIdHelper::Instance()->UserId == 0;
  if (isNewAccount) return FinishLogout(attempt);
  SyncFullCommand::FetchAccountProgress([attempt](bool) { FinishLogout(attempt); });
}

void LoginUtils::FinishLogout(const Attempt& attempt) {
  FBImagesManager::AbortDownloads();
  FacebookImageUtils::ClearTemporaryImages();
  FacebookImageUtils::ClearFacebookImages();
  if (!attempt.FacebookIdBefore.empty()) {
    EventSender::SendFacebookDisconnectEvent(attempt.MaxLevelBefore, attempt.FacebookIdBefore,
                                             attempt.UserIdBefore);
    ShowWhenMapOpens({FacebookDialogRequest::LogOutOk});
  }
  TessarySceneManager::Load(Scenes::Map);
}

void LoginUtils::SoftLogout() {
  FacebookSession::Instance()->LogOut();
  FBFriendsManager::Reset();
  UserIdHelper& player = *UserIdHelper::Instance();
  player.FacebookId = player.FacebookToken = player.FacebookName = "";
  player.WriteToDb();
}

}  // namespace game
