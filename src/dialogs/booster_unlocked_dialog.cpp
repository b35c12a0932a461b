#include "dialogs/booster_unlocked_dialog.h"

#include "data/booster_catalogue.h"
#include "engine/fields.h"
#include "engine/label.h"
#include "engine/sprite.h"
#include "ui/audio_manager.h"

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
  const BoosterKind* booster = FindBooster(itemType);
  if (!booster) return TitleText->SetText(std::string(Name(itemType)));  // never happens at present
  TitleText->SetTerm(booster->Name);
  DescriptionText->SetTerm(booster->Benefit);
  InventoryItemImage->Picture = engine::Picture(booster->Picture);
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
