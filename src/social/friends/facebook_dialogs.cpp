#include "social/friends/facebook_dialogs.h"

#include <utility>

#include "data/user_id_helper.h"
#include "engine/fields.h"
#include "engine/label.h"
#include "map/map_ui_animation_controller.h"
#include "social/friends/login_utils.h"

namespace game {
namespace {

const engine::Register<FacebookConnectedDialog> connected{"FacebookConnectedDialog"};
const engine::Register<FacebookNotConnectedDialog> notConnected{"FacebookNotConnectedDialog"};
const engine::Register<FacebookLogoutConfirmation> logout{"FacebookLogoutConfirmation"};

constexpr int FlyingCoins = 10;

}  // namespace

void FacebookConnectedDialog::OnDialogClosed() {
  DefaultDialog::OnDialogClosed();
  Collect(std::move(WelcomeCoins));
}

void FacebookConnectedDialog::Collect(HeldCoins welcomeCoins) {
  if (welcomeCoins.Amount() > 0)
    MapUIAnimationController::StartCoinCollectAnimation(std::move(welcomeCoins), FlyingCoins, {0, 0, 0});
}

void FacebookNotConnectedDialog::Describe(engine::Fields& fields) {
  SimpleDialog::Describe(fields);
  fields.Action("ConnectToFacebook", [this] { ConnectToFacebook(); });
}

void FacebookNotConnectedDialog::ConnectToFacebook() {
  _shouldClose = true;
  Close();
}

void FacebookNotConnectedDialog::OnDialogClosed() {
  SimpleDialog::OnDialogClosed();
  if (_shouldClose) LoginUtils::StartLogin(Referrer, FacebookDialogRequest::LoginInOk);
}

void FacebookLogoutConfirmation::Describe(engine::Fields& fields) {
  SimpleDialog::Describe(fields);
  fields("Message", Message);
  fields.Action("LogoutFromFacebook", [this] { LogoutFromFacebook(); });
}

void FacebookLogoutConfirmation::DialogCreated() {
  SimpleDialog::DialogCreated();
  const UserIdHelper& player = *UserIdHelper::Instance();
  if (player.IsConnectedToFb() && player.HasOldUser())
    Message->SetTerm("Dialog_FacebookLogoutConfirmationDialog_GuestMessage");
}

void FacebookLogoutConfirmation::LogoutFromFacebook() {
  _shouldClose = true;
  Close();
}

void FacebookLogoutConfirmation::OnDialogClosed() {
  SimpleDialog::OnDialogClosed();
  if (_shouldClose) LoginUtils::StartLogout();
}

}  // namespace game
