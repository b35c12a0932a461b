#include "dialogs/settings_dialog.h"

#include "analytics/event_sender.h"
#include "backend/backend_caller.h"
#include "backend/network_helper.h"
#include "data/inventory_helper.h"
#include "data/inventory_item_type.h"
#include "data/level_helper.h"
#include "data/support_helper.h"
#include "data/user_id_helper.h"
#include "data/user_settings.h"
#include "engine/fields.h"
#include "engine/label.h"
#include "engine/sprite.h"
#include "play/settings_panel.h"
#include "shell/constants.h"
#include "social/chat_tab.h"
#include "social/friends/facebook_session.h"
#include "social/friends/login_utils.h"
#include "ui/dialog_manager.h"
#include "ui/toast_manager.h"

namespace game {
namespace {

const engine::Register<SettingsDialog> registered{"SettingsDialog"};

constexpr engine::Vec3 MessagePosition{0, 1.5f, 0};  // position of messages about the name

void SendSettingEvent(const char* event, bool on) {
  EventSender::SendEventThreaded(event, LevelHelper::Instance()->GetHighestLevelUserWon() + 1, {},
                                 std::to_string(UserIdHelper::Instance()->UserId), on ? "1" : "0");
}

// The menu below the board changes the same settings.
const auto musicSubscription =
    SettingsPanel::MusicChanged.Subscribe([](bool on) { SendSettingEvent("MusicStatusChanged", on); });
const auto fxSubscription =
    SettingsPanel::FxChanged.Subscribe([](bool on) { SendSettingEvent("SoundStatusChanged", on); });

// Returns the message that explains why the player can't change their name now, or null if they can.
const char* NameChangeErrorTerm() {
  if (UserIdHelper::Instance()->NickName().empty()) return "ChangeNameNoName";
  if (InventoryHelper::Instance()->IsUserTypeExists(UserType::USER_TYPE_NAME_CHANGED))
    return "ChangeNameUsed";
  return NetworkHelper::IsThereConnection() ? nullptr : "Error_Connection";
}

bool CanUserChangeName() { return !NameChangeErrorTerm(); }

}  // namespace

void SettingsDialog::Describe(engine::Fields& fields) {
  SimpleDialog::Describe(fields);
  fields("AudioButton", AudioButton);
  fields("FxButton", FxButton);
  fields("AudioDisabled", AudioDisabled);
  fields("FxDisabled", FxDisabled);
  fields("ChatOnButton", ChatOnButton);
  fields("ChatOffButton", ChatOffButton);
  fields("ChangeNameEnabled", ChangeNameEnabled);
  fields("ChangeNameDisabled", ChangeNameDisabled);
  fields("FBConnectButton", FBConnectButton);
  fields("FBLogoutButton", FBLogoutButton);
  fields("FBInviteButton", FBInviteButton);
  fields("FBRow", FBRow);
  fields("SupportNotificationIndicator", SupportNotificationIndicator);
  fields("SupportNotificationCount", SupportNotificationCount);
  fields("InfoText", InfoText);
  fields("LinkDeviceButton", LinkDeviceButton);
  fields("OtherGameButton", OtherGameButton);
  fields.Action("AudioToggled", [this] { AudioToggled(); });
  fields.Action("FxToggled", [this] { FxToggled(); });
  fields.Action("SwitchChatEnabled", [this] { SwitchChatEnabled(); });
  fields.Action("ChangeName", [this] { ChangeName(); });
  fields.Action("ConnectFB", [this] { ConnectFB(); });
  fields.Action("LogoutFB", [this] { LogoutFB(); });
  fields.Action("OtherGame", [this] { OtherGame(); });
  fields.Action("ShowInviteDialog", [this] { ShowInviteDialog(); });
  fields.Action("SendTicket", [this] { SendTicket(); });
  fields.Action("LinkDevice", [this] { LinkDevice(); });
}

void SettingsDialog::DialogCreated() {
  SimpleDialog::DialogCreated();
  _initialChatEnabled = UserSettings::Instance()->IsChatEnabled();
  ShowSwitchStates();
  EnableChangeNameButton(CanUserChangeName());
  UpdateButtons();
}

void SettingsDialog::ShowSwitchStates() {
  UserSettings& settings = *UserSettings::Instance();
  const auto show = [](bool on, engine::Sprite& button, engine::Node& mark) {
    button.Picture = engine::Picture(on ? "ui/button_round_blue" : "ui/button_round_grey");
    mark.SetActive(!on);
  };
  show(settings.IsMusicEnabled(), *AudioButton, *AudioDisabled);
  show(settings.IsFxEnabled(), *FxButton, *FxDisabled);
  ChatOnButton->SetActive(settings.IsChatEnabled());
  ChatOffButton->SetActive(!settings.IsChatEnabled());
}

void SettingsDialog::UpdateButtons() {
  const int unread = SupportHelper::HelpDeskUnreadMessageCount;
  SupportNotificationIndicator->SetActive(unread > 0);
  SupportNotificationCount->SetText(std::to_string(unread));
  InfoText->SetText("ver " + std::string(Constants::ApplicationVersion));
  const bool connected = UserIdHelper::Instance()->IsConnectedToFb();
  const bool available = FacebookSession::IsAvailable();
  FBRow->SetActive(available || connected);
  FBConnectButton->SetActive(!connected);
  FBLogoutButton->SetActive(connected);
  FBInviteButton->SetActive(available);
  LinkDeviceButton->SetActive(BackendCaller::HasServer());
  OtherGameButton->SetActive(!connected && UserIdHelper::Instance()->OldUserId() > 0);
}

void SettingsDialog::EnableChangeNameButton(bool enabled) {
  ChangeNameEnabled->SetActive(enabled);
  ChangeNameDisabled->SetActive(!enabled);
}

// Enables the buttons immediately instead of after the animation.
void SettingsDialog::PlayDialogInAnimation() {
  SimpleDialog::PlayDialogInAnimation();
  EnableColliders();
}

// --- Switches ---

void SettingsDialog::AudioToggled() {
  UserSettings& settings = *UserSettings::Instance();
  settings.SetMusicEnabled(!settings.IsMusicEnabled());
  ShowSwitchStates();
  SendSettingEvent("MusicStatusChanged", settings.IsMusicEnabled());
}

void SettingsDialog::FxToggled() {
  UserSettings& settings = *UserSettings::Instance();
  settings.SetFxEnabled(!settings.IsFxEnabled());
  ShowSwitchStates();
  SendSettingEvent("SoundStatusChanged", settings.IsFxEnabled());
}

void SettingsDialog::SwitchChatEnabled() {
  UserSettings& settings = *UserSettings::Instance();
  settings.SetChatEnabled(!settings.IsChatEnabled());
  ShowSwitchStates();
}

// --- Buttons ---

// Even a disabled button calls this function, so that the player learns why it is disabled.
void SettingsDialog::ChangeName() {
  const char* errorTerm = NameChangeErrorTerm();
  if (errorTerm)
    ToastManager::ShowTerm(errorTerm, MessagePosition);
  else
    DialogManager::Instance()->ShowDialog("ChangeNameUserDialog");
  EnableChangeNameButton(!errorTerm);
}

void SettingsDialog::ConnectFB() {
  LoginUtils::StartLogin(LoginUtils::FbConnectFromSettings, FacebookDialogRequest::LoginInOk);
}

// Opens the dialog for a support ticket, unless there is no game server that could receive the ticket.
void SettingsDialog::SendTicket() {
  if (!BackendCaller::HasServer()) return ToastManager::ShowTerm("ComingSoon");
  DisableColliders();
  ShowDialog("SupportTicketDialog", true);
}

void SettingsDialog::LinkDevice() {
  DisableColliders();
  ShowDialog("LinkDeviceDialog", true);
}

void SettingsDialog::LogoutFB() { ConfirmAccountChange("FacebookLogoutConfirmationDialog"); }

void SettingsDialog::OtherGame() { ConfirmAccountChange("OtherGameDialog"); }

void SettingsDialog::ConfirmAccountChange(const char* dialog) {
  DisableColliders();
  ShowDialog(NetworkHelper::IsThereConnection() ? dialog : "NoConnectionDialog", false);
}

void SettingsDialog::ShowInviteDialog() {
  DisableColliders();
  ShowDialog("FacebookInviteFriendsDialog", true);
}

void SettingsDialog::ShowDialog(std::string dialog, bool checkNetwork) {
  constexpr float delay = 0.2f;  // after the tap on a button
  engine::CallLater(nullptr, delay, [dialog = std::move(dialog), checkNetwork] {
    if (checkNetwork)
      NetworkHelper::ShowIfConnected(dialog, false);
    else
      DialogManager::Instance()->ShowDialog(dialog);
  });
}

void SettingsDialog::OnDialogClosed() {
  SimpleDialog::OnDialogClosed();
  if (UserSettings::Instance()->IsChatEnabled() != _initialChatEnabled && ChatTab::Instance())
    ChatTab::Instance()->RefreshChatMessages();
}

}  // namespace game
