// Asking for help, and reporting what somebody said.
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

// Sends an e-mail address and a message to the support, with the log files if there are any. What couldn't be
// sent stays written.
//   DialogManager::Instance()->ShowDialog("SupportTicketDialog");
class SupportDialog : public SimpleDialog {
 public:
  void Describe(engine::Fields& fields) override;
  void DialogCreated() override;
  void PlayedIn() override;
  void OnDialogClosed() override;

  // Reports this message instead. Called right after it was shown.
  void SetChatMessage(const ChatMessage& message);

  engine::Link<engine::Label> TitleText;
  engine::Link<engine::Node> Note;  // that log files go along
  engine::Link<InputField> EmailInput, MessageInput;
  engine::Link<engine::Node> SendButtonContainer, SendButtonContainerDisabled;  // one of them shows

 private:
  // The text that tells the player; none when the form can be sent.
  const char* WhatIsMissing() const;
  void CheckPermissions();
  void SendSupportTicket();
  engine::Routine SendWithLogs();
  void EnableForm(bool enabled);
  void OnSupportTicketUploadComplete(bool sent);

  std::optional<ChatMessage> _chatMessage;
  std::optional<std::string>
      _pathToZippedFile;  // empty when there are no log files; none as long as it isn't known
  bool _compressStarted = false, _isSent = false;
};

}  // namespace game
