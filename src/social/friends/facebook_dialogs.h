// Dialogs about connecting to Facebook. Dialogs that only show a message have no class of their own.
#pragma once

#include <string>

#include "data/held_coins.h"
#include "engine/object.h"
#include "ui/default_dialog.h"

namespace engine {
class Label;
}

namespace game {

// Confirms that the player's account is now connected to Facebook.
class FacebookConnectedDialog : public DefaultDialog {
 public:
  void OnDialogClosed() override;
  // Reward for connecting for the first time. The coins fly to the coins display when the dialog closes.
  HeldCoins WelcomeCoins;
  static void Collect(HeldCoins welcomeCoins);
};

// Says that connecting has failed, and offers to try again.
class FacebookNotConnectedDialog : public SimpleDialog {
 public:
  void Describe(engine::Fields& fields) override;
  void ConnectToFacebook();
  void OnDialogClosed() override;
  // Where the login was started, for analytics.
  std::string Referrer;

 private:
  bool _shouldClose = false;
};

class FacebookLogoutConfirmation : public SimpleDialog {
 public:
  void Describe(engine::Fields& fields) override;
  void DialogCreated() override;
  void LogoutFromFacebook();
  void OnDialogClosed() override;

  engine::Link<engine::Label> Message;  // replaced if the player returns to a guest account

 private:
  bool _shouldClose = false;
};

}  // namespace game
