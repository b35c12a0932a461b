#include "dialogs/purchase_success_dialog.h"

namespace game {
namespace {
const engine::Register<PurchaseSuccessDialog> registered{"PurchaseSuccessDialog"};
}

void PurchaseSuccessDialog::OnDialogClosed() {
  SimpleDialog::OnDialogClosed();
  if (_onComplete) _onComplete(_itemType);
}

}  // namespace game
