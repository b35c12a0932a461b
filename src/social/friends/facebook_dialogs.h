// The dialogs around connecting with Facebook. Those that only tell something have no class of their own.
#pragma once

#include <string>

#include "data/held_coins.h"
#include "engine/object.h"
#include "ui/default_dialog.h"

namespace engine {
class Label;
}

namespace game {

// It worked.
class FacebookConnectedDialog : public DefaultDialog {
 public:
  void OnDialogClosed() override;
  // Who connects for the first time has got coins, which fly when the dialog closes.
  HeldCoins WelcomeCoins;
  static void Collect(HeldCoins welcomeCoins);
};

// It didn't, and can be tried again.
class FacebookNotConnectedDialog : public SimpleDialog {
 public:
  void Describe(engine::Fields& fields) override;
  void ConnectToFacebook();
  void OnDialogClosed() override;
  // Where the login began.
  std::string Referrer;

 private:
  bool _shouldClose = false;
};

// Whether the player really wants to leave.
class FacebookLogoutConfirmation : public SimpleDialog {
 public:
  void Describe(engine::Fields& fields) override;
  void DialogCreated() override;
  void LogoutFromFacebook();
  void OnDialogClosed() override;

  engine::Link<engine::Label> Message;  // other words when a guest's account comes back

 private:
  bool _shouldClose = false;
};

}  // namespace game
