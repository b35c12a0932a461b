#include "ui/result_dialog.h"

#include "engine/fields.h"

namespace game {
namespace {
const engine::Register<ResultDialog> registered{"ResultDialog"};
}

void ResultDialog::Describe(engine::Fields& fields) {
  SimpleDialog::Describe(fields);
  fields("MainDialog", MainDialog);
}

void ResultDialog::PlayDialogInAnimation() {
  MainDialog->SetActive(false);
  SimpleDialog::PlayDialogInAnimation();
}

}  // namespace game
