#include "cash/retry_net_dialog.h"

#include <set>

#include "engine/fields.h"
#include "ui/dialog_manager.h"
#include "ui/tessary_scene_manager.h"

namespace game {
namespace {

const engine::Register<RetryNetDialog> registered{"RetryNetDialog"};

// What a dialog is open for, or will be.
engine::PerRun<std::set<NetErrorType>> waiting;

}  // namespace

void RetryNetDialog::Open(NetErrorType type) {
  if (!waiting->insert(type).second) return;
  DialogManager::WaitDialogLibraryAndTakeAction([type] {
    if (auto* dialog = DialogManager::Instance()->ShowDialog<RetryNetDialog>("RetryNetDialog"))
      dialog->_errorType = type;
    else
      waiting->erase(type);
  });
}

void RetryNetDialog::Describe(engine::Fields& fields) {
  SimpleDialog::Describe(fields);
  fields.Action("OnRetryOnclick", [this] { Close(); });
}

void RetryNetDialog::OnDialogClosed() {
  SimpleDialog::OnDialogClosed();
  _answered = true;
  waiting->erase(_errorType);
  CashComfigHelp::Retry(_errorType);
}

// A change of the scene is no answer.
void RetryNetDialog::OnDestroyed() {
  if (_answered) return;
  waiting->erase(_errorType);
  if (TessarySceneManager::IsInLoading()) Open(_errorType);
}

}  // namespace game
