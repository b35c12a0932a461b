#include "backend/support_dialog.h"

#include "analytics/event_sender.h"
#include "backend/backend_caller.h"
#include "backend/network_helper.h"
#include "backend/support_commands.h"
#include "data/level_helper.h"
#include "data/user_id_helper.h"
#include "engine/fields.h"
#include "engine/label.h"
#include "engine/texts.h"
#include "shell/log_manager.h"
#include "shell/string_extensions.h"
#include "social/social_helper.h"
#include "ui/dialog_manager.h"
#include "ui/input_field.h"
#include "ui/tessary_scene_manager.h"
#include "ui/toast_manager.h"

namespace game {
namespace {
const engine::Register<SupportDialog> registered{"SupportDialog"};
}

void SupportDialog::Describe(engine::Fields& fields) {
  SimpleDialog::Describe(fields);
  fields("TitleText", TitleText);
  fields("Note", Note);
  fields("EmailInput", EmailInput);
  fields("MessageInput", MessageInput);
  fields("SendButtonContainer", SendButtonContainer);
  fields("SendButtonContainerDisabled", SendButtonContainerDisabled);
  fields.Action("SendSupportTicket", [this] { SendSupportTicket(); });
}

void SupportDialog::DialogCreated() {
  SimpleDialog::DialogCreated();
  TitleText->SetText(engine::Term("Support"));
  Note->SetActive(false);
  EmailInput->CharacterLimit = SupportCommand::MaxEmailLength;
  MessageInput->CharacterLimit = SupportCommand::MaxMessageLength;
  EmailInput->OnValueChanged = MessageInput->OnValueChanged =
      engine::Action(*this, [this] { CheckPermissions(); });
  CheckPermissions();
}

void SupportDialog::SetChatMessage(const ChatMessage& message) {
  _chatMessage = message;
  TitleText->SetText(engine::Term("Report"));
}

const char* SupportDialog::MissingInputTerm() const {
  if (!RegexLib::IsEmail(EmailInput->ShownText())) return "Error_InvalidEmail";
  return StringExtensions::Trim(MessageInput->ShownText()).empty() ? "SupportMessage" : nullptr;
}

void SupportDialog::CheckPermissions() {
  const bool complete = !MissingInputTerm();
  SendButtonContainer->SetActive(complete);
  SendButtonContainerDisabled->SetActive(!complete);
}

// Starts compressing the log files while the player is still writing.
void SupportDialog::PlayedIn() {
  if (_chatMessage || std::exchange(_compressStarted, true)) return;
  LogManager::CompressAsync([self = engine::Ref(*this)](bool zipped, const std::string& path) {
    if (!self) return;
    self->_pathToZippedFile = zipped ? path : "";
    self->Note->SetActive(zipped);
  });
}

void SupportDialog::SendSupportTicket() {
  if (const char* missing = MissingInputTerm()) return ToastManager::ShowTerm(missing);
  if (!NetworkHelper::IsThereConnection()) {
    DialogManager::Instance()->ShowDialog("NoConnectionDialog");
    return;
  }
  SetFormEnabled(false);
  TessarySceneManager::ShowLoading(LoadingType::Loading);
  StartRoutine(SendForm());
}

// Sends the report about a chat message immediately, and a question as soon as the log files are compressed.
engine::Routine SupportDialog::SendForm() {
  const auto onDone = [self = engine::Ref(*this)](bool sent) {
    TessarySceneManager::HideLoading();
    if (self) self->OnSupportTicketUploadComplete(sent);
  };
  if (_chatMessage) {
    BackendCaller::Send<SupportCommand>(*_chatMessage, EmailInput->Text(), MessageInput->Text(), onDone);
    co_return;
  }
  co_await engine::Until([this] { return _pathToZippedFile.has_value(); });
  BackendCaller::Send<SupportCommand>(EmailInput->Text(), MessageInput->Text(), *_pathToZippedFile, onDone);
}

void SupportDialog::SetFormEnabled(bool enabled) {
  EmailInput->EnableInput(enabled);
  MessageInput->EnableInput(enabled);
  if (enabled)
    EnableColliders();
  else
    DisableColliders();
}

void SupportDialog::OnSupportTicketUploadComplete(bool sent) {
  SetFormEnabled(true);
  if (!sent) {
    DialogManager::Instance()->ShowDialog("SupportFailedDialog");
    return;
  }
  if (SocialHelper* hub = SocialHelper::Instance(); hub && _chatMessage)
    hub->Reports.AddReportedMessage(_chatMessage->Id);
  _isSent = true;
  CloseWhenInFront();
}

void SupportDialog::OnDialogClosed() {
  SimpleDialog::OnDialogClosed();
  if (!_isSent) return;
  DialogManager::Instance()->ClearStackWithoutAnimation();
  DialogManager::Instance()->ShowDialog("SupportSuccessDialog");
  EventSender::SendEventThreaded("SupportSend", LevelHelper::Instance()->GetHighestLevelUserWon() + 1, {},
                                 std::to_string(UserIdHelper::Instance()->UserId));
}

}  // namespace game
