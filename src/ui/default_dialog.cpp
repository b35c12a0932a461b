#include "ui/default_dialog.h"

#include "shell/log_manager.h"

namespace game {
namespace {
const engine::Register<DefaultDialog> registered{"DefaultDialog"};
}

void DefaultDialog::OnDialogClosed() {
  SimpleDialog::OnDialogClosed();
  if (!OnDialogClosedAction) return;
  try {
    OnDialogClosedAction();
  } catch (const std::exception& error) {
    LogManager::Error(LogTags::DialogManager, "Error in closing default dialog: {0}", error.what());
  }
}

}  // namespace game
