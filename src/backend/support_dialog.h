// Dialog for contacting customer support and for reporting chat messages.
#pragma once

#include <optional>
#include <string>

#include "social/chat_message.h"
#include "ui/simple_dialog.h"

namespace engine {
class Label;
}

namespace game {

class InputField;

// Sends an e-mail address and a message to customer support, with the log files if there are any. If that
// fails, the dialog keeps the text.
//   DialogManager::Instance()->ShowDialog("SupportTicketDialog");
class SupportDialog : public SimpleDialog {
 public:
  void Describe(engine::Fields& fields) override;
  void DialogCreated() override;
  void PlayedIn() override;
  void OnDialogClosed() override;

  // Makes the dialog report this chat message. Called right after it has been opened.
  void SetChatMessage(const ChatMessage& message);

  engine::Link<engine::Label> TitleText;
  engine::Link<engine::Node> Note;  // says that log files will be attached
  engine::Link<InputField> EmailInput, MessageInput;
  engine::Link<engine::Node> SendButtonContainer, SendButtonContainerDisabled;  // only one is visible

 private:
  // Returns the key of a message that says what is missing, or null if the form can be sent.
  const char* MissingInputTerm() const;
  void CheckPermissions();
  void SendSupportTicket();
  engine::Routine SendForm();
  void SetFormEnabled(bool enabled);
  void OnSupportTicketUploadComplete(bool sent);

  std::optional<ChatMessage> _chatMessage;
  std::optional<std::string> _pathToZippedFile;  // empty path: no log files; no value: not known yet
  bool _compressStarted = false, _isSent = false;
};

}  // namespace game
