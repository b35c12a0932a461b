#include "dialogs/chest_info_dialog.h"

#include "engine/fields.h"
#include "engine/format.h"
#include "engine/label.h"
#include "engine/texts.h"

namespace game {
namespace {
const engine::Register<ChestInfoDialog> registered{"ChestInfoDialog"};
}

void ChestInfoDialog::Describe(engine::Fields& fields) {
  SimpleDialog::Describe(fields);
  fields("MessageText", MessageText);
}

void ChestInfoDialog::SetTavoChestLevel(int currentChestLevel) {
  MessageText->SetText(engine::Format(engine::Term("ReachLevelTopOpen"), currentChestLevel));
}

void ChestInfoDialog::SetStarChestTargetCount(int count) {
  MessageText->SetText(engine::Format(engine::Term("StarChestInfoDialogContent"), count));
}

}  // namespace game
