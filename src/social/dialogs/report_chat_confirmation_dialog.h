// Asks for confirmation before a chat message is reported to the support team.
#pragma once

#include "social/chat_message.h"
#include "ui/simple_dialog.h"

namespace game {

class ReportChatConfirmationDialog : public SimpleDialog {
 public:
  static void Show(const ChatMessage& message);

  void Describe(engine::Fields& fields) override;
  void OnDialogClosed() override;
  void OnYesClick();

 private:
  ChatMessage _chatMessage;
  bool _shouldExecute = false;
};

}  // namespace game
