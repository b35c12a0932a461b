#include "map/purchase_retry_success_animation.h"

#include <utility>

#include "store/tessary_billing_helper.h"
#include "ui/default_dialog.h"
#include "ui/dialog_manager.h"

namespace game {

void PurchaseRetrySuccessAnimation::Process(bool status, bool shouldWaitForNextProcess,
                                            Completion onComplete) {
  if (!std::exchange(*TessaryBillingHelper::RetryAppliedWithoutAnyAction, false)) return onComplete(false);
  if (auto* dialog = DialogManager::Instance()->ShowDialog<DefaultDialog>("PurchaseRetryCompletedDialog"))
    dialog->OnDialogClosedAction = EnableTaps(onComplete);
}

}  // namespace game
