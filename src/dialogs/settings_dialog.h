// Music, sounds, chat, name, friends and help.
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

  // A round button and the mark that lies over it while it is off.
  engine::Link<engine::Sprite> AudioButton, FxButton;
  engine::Link<engine::Node> AudioDisabled, FxDisabled;
  // Of each pair, one is shown.
  engine::Link<engine::Node> ChatOnButton, ChatOffButton;
  engine::Link<engine::Node> ChangeNameEnabled, ChangeNameDisabled;
  engine::Link<engine::Node> FBConnectButton, FBLogoutButton;
  // Nothing of Facebook is shown where one can't sign in, except to who is connected.
  engine::Link<engine::Node> FBRow, FBInviteButton;
  // Answers of the help desk that were not read.
  engine::Link<engine::Node> SupportNotificationIndicator;
  engine::Link<engine::Label> SupportNotificationCount, InfoText;
  engine::Link<engine::Node> LinkDeviceButton;  // only where there is a game server
  // Brings back the account that waits; who is connected logs out for it.
  engine::Link<engine::Node> OtherGameButton;

 private:
  void ShowSwitches();
  void UpdateButtons();
  void EnableChangeNameButton(bool enabled);
  void AskWhetherToLeave(const char* dialog);
  void ShowDialog(std::string dialog, bool checkNetwork);

  bool _initialChatEnabled = false;
};

}  // namespace game
