#include "map/purchase_retry_success_animation.h"

#include <utility>

#include "store/tessary_billing_helper.h"
#include "ui/default_dialog.h"
#include "ui/dialog_manager.h"

namespace game {

void PurchaseRetrySuccessAnimation::Process(bool, bool, Completion onComplete) {
  const bool wasCompleted = std::exchange(*TessaryBillingHelper::RetryAppliedWithoutAnyAction, false);
  if (!wasCompleted) return onComplete(false);
  auto* dialog = DialogManager::Instance()->ShowDialog<DefaultDialog>("PurchaseRetryCompletedDialog");
  // If the dialog can't open, `onComplete` is destroyed, which also ends this step (see Completion).
  if (dialog) dialog->OnDialogClosedAction = EnableTaps(onComplete);
}

}  // namespace game
