#include "social/dialogs/report_chat_confirmation_dialog.h"

#include "backend/support_dialog.h"
#include "engine/fields.h"
#include "ui/dialog_manager.h"

namespace game {
namespace {
const engine::Register<ReportChatConfirmationDialog> registered{"ReportChatConfirmationDialog"};
}

void ReportChatConfirmationDialog::Describe(engine::Fields& fields) {
  SimpleDialog::Describe(fields);
  fields.Action("OnYesClick", [this] { OnYesClick(); });
}

void ReportChatConfirmationDialog::Show(const ChatMessage& message) {
  if (auto* dialog =
          DialogManager::Instance()->ShowDialog<ReportChatConfirmationDialog>("ChatReportConfirmationDialog"))
    dialog->_chatMessage = message;
}

void ReportChatConfirmationDialog::OnYesClick() {
  _shouldExecute = true;
  Close();
}

void ReportChatConfirmationDialog::OnDialogClosed() {
  if (_shouldExecute) {
    if (auto* support = DialogManager::Instance()->ShowDialog<SupportDialog>("SupportTicketDialog"))
      support->SetChatMessage(_chatMessage);
  }
  SimpleDialog::OnDialogClosed();
}

}  // namespace game
