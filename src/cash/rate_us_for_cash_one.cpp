#include "cash/rate_us_for_cash_one.h"

#include <utility>

#include "engine/fields.h"
#include "engine/format.h"
#include "ui/dialog_manager.h"

namespace game {
namespace {
const engine::Register<RateUsForCashOne> registered{"RateUsForCashOne"};
}

void RateUsForCashOne::Describe(engine::Fields& fields) {
  SimpleDialog::Describe(fields);
  fields("stars", stars);
  for (int i = 0; i < 5; ++i)
    fields.Action(engine::Format("Choose{0}", i + 1), [this, i] { ChangeStarsStatus(i); });
}

// Continues with the second step, which shows the same stars and calls `OnClose` instead of this dialog.
void RateUsForCashOne::ChangeStarsStatus(int num) {
  RateUsForCash::Paint(stars, num);
  auto* secondStep =
      DialogManager::Instance()->ShowDialog<RateUsForCash>("RateUsDialog", {.ShowAfterActiveIsClosed = true});
  if (secondStep) {
    secondStep->OnClose = std::exchange(OnClose, nullptr);
    secondStep->ChangeStarsStatus(num);
  }
  Close();
}

void RateUsForCashOne::OnDialogClosed() {
  SimpleDialog::OnDialogClosed();
  if (OnClose) OnClose();
}

}  // namespace game
