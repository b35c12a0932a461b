#include "cash/retry_net_dialog.h"

#include <memory>
#include <set>

#include "engine/fields.h"
#include "shell/task.h"
#include "ui/dialog_library.h"
#include "ui/dialog_manager.h"

namespace game {
namespace {

const engine::Register<RetryNetDialog> registered{"RetryNetDialog"};

// Types of failed requests that have an open retry dialog.
engine::PerRun<std::set<NetErrorType>> openDialogs;

}  // namespace

void RetryNetDialog::Open(NetErrorType type) {
  if (openDialogs->insert(type).second) StartTask(ShowUntilConfirmed(type), LifeTime::App);
}

// Reopens the dialog if a scene change or the celebration of a win removes it before the player has pressed
// its button.
engine::Routine RetryNetDialog::ShowUntilConfirmed(NetErrorType type) {
  const auto isConfirmed = std::make_shared<bool>(false);
  while (!*isConfirmed) {
    if (!DialogLibrary::Instance())
      co_await engine::Until([] { return DialogLibrary::Instance() != nullptr; });
    const engine::Ref<RetryNetDialog> dialog(
        DialogManager::Instance()->ShowDialog<RetryNetDialog>("RetryNetDialog"));
    if (!dialog) break;
    dialog->_errorType = type;
    dialog->_isConfirmed = isConfirmed;
    co_await engine::Until([dialog] { return !dialog; });
  }
}

void RetryNetDialog::Describe(engine::Fields& fields) {
  SimpleDialog::Describe(fields);
  fields.Action("OnRetryOnclick", [this] { Close(); });
}

void RetryNetDialog::OnDialogClosed() {
  SimpleDialog::OnDialogClosed();
  if (_isConfirmed) *_isConfirmed = true;
  openDialogs->erase(_errorType);
  CashComfigHelp::Retry(_errorType);
}

}  // namespace game
