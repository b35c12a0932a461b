#include "dialogs/booster_unlocked_dialog.h"

#include "dialogs/booster_words.h"
#include "engine/fields.h"
#include "engine/label.h"
#include "engine/sprite.h"
#include "shell/audio_manager.h"

namespace game {
namespace {
const engine::Register<BoosterUnlockedDialog> registered{"BoosterUnlockedDialog"};
}

void BoosterUnlockedDialog::Describe(engine::Fields& fields) {
  SimpleDialog::Describe(fields);
  fields("InventoryItemImage", InventoryItemImage);
  fields("TitleText", TitleText);
  fields("DescriptionText", DescriptionText);
}

void BoosterUnlockedDialog::SetResourceItem(InventoryItemType itemType, std::function<void()> onClose) {
  _onClose = std::move(onClose);
  const BoosterWords* words = FindBoosterWords(itemType);
  if (!words) return TitleText->SetText(std::string(Name(itemType)));
  TitleText->SetTerm(words->Name);
  DescriptionText->SetTerm(words->Offer);
  InventoryItemImage->Picture = engine::Picture(words->Picture);
}

void BoosterUnlockedDialog::PlayDialogInAnimation() {
  SimpleDialog::PlayDialogInAnimation();
  AudioManager::PlayStingerWithoutStopingSong(Stingers::StingerBoosterUnlocked);
}

void BoosterUnlockedDialog::OnDialogClosed() {
  SimpleDialog::OnDialogClosed();
  if (_onClose) _onClose();
}

}  // namespace game
