#include "map/facebook_status_animation.h"

#include <utility>

#include "events/general_event_manager.h"
#include "league/champions_league_helper.h"
#include "map/consent_popup_animation.h"
#include "social/friends/facebook_dialogs.h"
#include "social/friends/login_utils.h"
#include "ui/dialog_library.h"
#include "ui/dialog_manager.h"

namespace game {
namespace {

const char* DialogFor(FacebookDialogRequest request) {
  switch (request) {
    case FacebookDialogRequest::LoginInOk:
      return "FacebookConnectedDialog";
    case FacebookDialogRequest::LoginFailed:
      return "FacebookConnectFailedDialog";
    case FacebookDialogRequest::LogOutOk:
      return "FacebookLogoutSuccededDialog";
    case FacebookDialogRequest::LogoutFailed:
      return "FacebookLogoutFailedDialog";
    default:
      return nullptr;
  }
}

// Whether an event has news for the player. The result of a login isn't shown then.
bool HasEventNews() {
  return ChampionsLeagueHelper::CanJoinChampionsLeague() || ChampionsLeagueHelper::CanClaimRewards() ||
         GeneralEventManager::DidShowInfoPopupAutomatically();
}

void ShowResult(LoginUtils::LoginResult result, const char* dialogName) {
  Dialog* dialog = DialogManager::Instance()->ShowDialog(dialogName, {.ShowDarkBackground = false});
  if (auto* connected = dynamic_cast<FacebookConnectedDialog*>(dialog))
    connected->WelcomeCoins = std::move(result.WelcomeCoins);
  if (auto* failed = dynamic_cast<FacebookNotConnectedDialog*>(dialog)) failed->Referrer = result.Referrer;
  DialogLibrary::Instance()->ShowDialogBackgroundFast();
}

}  // namespace

FacebookStatusAnimation::FacebookStatusAnimation() { GeneralEventManager::DidShowInfoPopupAutomatically(); }

// Shows the result of a Facebook login or logout. This is the last step of the map's opening sequence, so it
// ends without waiting for its dialog to be closed.
void FacebookStatusAnimation::Process(bool, bool, Completion onComplete) {
  if (HasEventNews()) {
    // The result is dropped, except for the welcome coins. Usually, they fly to their counter when its dialog
    // closes. Without the dialog, they do so now.
    FacebookConnectedDialog::Collect(LoginUtils::TakePendingResult().WelcomeCoins);
    return onComplete(false);
  }
  const bool didShowConsent = std::exchange(*ConsentPopupAnimation::DidShowConsent, false);
  if (didShowConsent) return onComplete(false);  // the result stays pending for the next sequence
  LoginUtils::LoginResult result = LoginUtils::TakePendingResult();
  const char* dialogName = DialogFor(result.Event);
  if (!dialogName) return onComplete(false);
  ShowResult(std::move(result), dialogName);
  onComplete(true);
}

}  // namespace game
