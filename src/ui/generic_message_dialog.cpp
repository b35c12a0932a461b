#include "ui/generic_message_dialog.h"

#include "engine/fields.h"
#include "engine/label.h"

namespace game {
namespace {
const engine::Register<GenericMessageDialog> registered{"GenericMessageDialog"};
}

void GenericMessageDialog::Describe(engine::Fields& fields) {
  SimpleDialog::Describe(fields);
  fields("Title", Title);
  fields("Message", Message);
}

void GenericMessageDialog::OnDialogClosed() {
  if (ActionToPerformOnClose) ActionToPerformOnClose();
}

}  // namespace game
