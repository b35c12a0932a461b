// The settings: music, sounds, chat, name, friends and help.
#pragma once

#include <string>

#include "ui/simple_dialog.h"

namespace engine {
class Label;
class Sprite;
}  // namespace engine

namespace game {

class SettingsDialog : public SimpleDialog {
 public:
  void Describe(engine::Fields& fields) override;
  void DialogCreated() override;
  void PlayDialogInAnimation() override;
  void OnDialogClosed() override;

  void AudioToggled();
  void FxToggled();
  void SwitchChatEnabled();
  void ChangeName();
  void ConnectFB();
  void LogoutFB();
  void OtherGame();
  void ShowInviteDialog();
  void LinkDevice();
  void SendTicket();

  // Round buttons, and the marks that are shown on them while the setting is off.
  engine::Link<engine::Sprite> AudioButton, FxButton;
  engine::Link<engine::Node> AudioDisabled, FxDisabled;
  // Only one of each pair is visible.
  engine::Link<engine::Node> ChatOnButton, ChatOffButton;
  engine::Link<engine::Node> ChangeNameEnabled, ChangeNameDisabled;
  engine::Link<engine::Node> FBConnectButton, FBLogoutButton;
  // Visible if the player can connect to Facebook. FBRow is also visible if they are already connected.
  engine::Link<engine::Node> FBRow, FBInviteButton;
  // The badge for unread replies from the help desk.
  engine::Link<engine::Node> SupportNotificationIndicator;
  engine::Link<engine::Label> SupportNotificationCount, InfoText;
  engine::Link<engine::Node> LinkDeviceButton;  // only visible if there is a game server
  // Switches to the guest account on this device (UserIdHelper::OldUserId). Hidden while the player is
  // connected to Facebook, because FBLogoutButton does the same.
  engine::Link<engine::Node> OtherGameButton;

 private:
  void ShowSwitchStates();
  void UpdateButtons();
  void EnableChangeNameButton(bool enabled);
  void ConfirmAccountChange(const char* dialog);
  void ShowDialog(std::string dialog, bool checkNetwork);

  bool _initialChatEnabled = false;
};

}  // namespace game
