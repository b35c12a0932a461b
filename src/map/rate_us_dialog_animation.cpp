#include "map/rate_us_dialog_animation.h"

#include "cash/rate_us_for_cash_one.h"
#include "shell/tessary_native_tools.h"
#include "ui/dialog_manager.h"

namespace game {

void RateUsDialogAnimation::Process(bool status, bool shouldWaitForNextProcess, Completion onComplete) {
  if (status || !RateUsDialog::ShouldDisplayRateUsForLevel(_highestLevel)) return onComplete(status);
  RateUsDialog::RateUsDisplayedForLevel(_highestLevel);
  if (TessaryNativeTools::Instance()->ShowNativeReviewPopup()) return onComplete(true);
  RunLater(_delay, [onComplete] {
    if (auto* dialog = DialogManager::Instance()->ShowDialog<RateUsForCashOne>(
            "RateUsForCashOne", {.ShowAfterActiveIsClosed = true}))
      dialog->OnClose = EnableTaps(onComplete);
  });
}

}  // namespace game
