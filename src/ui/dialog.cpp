#include "ui/dialog.h"

#include "engine/fields.h"
#include "ui/dialog_manager.h"

namespace game {

void Dialog::Describe(engine::Fields& fields) {
  fields("ReferenceWidth", ReferenceWidth);
  fields("ReferenceHeight", ReferenceHeight);
  fields("OffsetY", OffsetY);
  fields("IPadReferenceWidth", IPadReferenceWidth);
  fields("IPadOffsetY", IPadOffsetY);
  fields.Action("Close", [this] { Close(); });
}

void Dialog::OnDialogClosed() {
  if (ShoudlPlayMapAnimationsOnClose) DialogManager::Instance()->MapAnimationsRequested();
}

void Dialog::Close() { DialogManager::Instance()->CloseDialog(this); }

}  // namespace game
