#include "map/rate_us_dialog_animation.h"

#include "cash/rate_us_for_cash_one.h"
#include "shell/tessary_native_tools.h"
#include "ui/dialog_manager.h"

namespace game {

void RateUsDialogAnimation::Process(bool wasSomethingShown, bool, Completion onComplete) {
  if (wasSomethingShown || !RateUsDialog::ShouldDisplayRateUsForLevel(_highestLevel))
    return onComplete(wasSomethingShown);
  RateUsDialog::RateUsDisplayedForLevel(_highestLevel);
  if (TessaryNativeTools::Instance()->ShowNativeReviewPopup()) return onComplete(true);
  RunLater(_delay, [onComplete] {
    auto* dialog = DialogManager::Instance()->ShowDialog<RateUsForCashOne>("RateUsForCashOne",
                                                                           {.ShowAfterActiveIsClosed = true});
    // If the dialog can't open, `onComplete` is destroyed, which also ends this step (see Completion).
    if (dialog) dialog->OnClose = EnableTaps(onComplete);
  });
}

}  // namespace game
