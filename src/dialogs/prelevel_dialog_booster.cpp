#include "dialogs/prelevel_dialog_booster.h"

#include "data/inventory_helper.h"
#include "dialogs/booster_select_dialog.h"
#include "dialogs/buy_resources_dialog.h"
#include "engine/fields.h"
#include "engine/label.h"
#include "engine/sprite.h"
#include "engine/tween.h"
#include "play/booster_button.h"
#include "ui/audio_manager.h"
#include "ui/shared_image_library.h"

namespace game {
namespace {
const engine::Register<PrelevelDialogBooster> registered{"PrelevelDialogBooster"};
}

void PrelevelDialogBooster::Describe(engine::Fields& fields) {
  fields("Free", Free);
  fields("Lock", Lock);
  fields("ButtonBack", ButtonBack);
  fields("Icon", Icon);
  fields("Count", Count);
  fields("CheckBox", CheckBox);
  fields("CountText", CountText);
  fields.Action("SwitchBoosterStatus", [this] { SwitchBoosterStatus(); });
}

void PrelevelDialogBooster::Init(InventoryItemType type, bool locked, BoosterSelectDialog& parent) {
  _type = type;
  _locked = locked;
  _parent = parent;
  Free->SetActive(!locked);
  Lock->SetActive(locked);
  Icon->Picture = SharedImageLibrary::GetSpriteByInventoryType(type);
  UpdateBoosterCounts();
}

void PrelevelDialogBooster::UpdateBoosterCounts() {
  _count = InventoryHelper::Instance()->GetItemAmount(_type);
  CountText->SetText(BoosterCountText(_count));
}

bool PrelevelDialogBooster::IsSelected() const { return !_locked && CheckBox->ActiveSelf(); }

void PrelevelDialogBooster::Select(bool selected) {
  ButtonBack->Picture = engine::Picture(selected ? "ui/booster_slot_green" : "ui/booster_slot");
  CheckBox->SetActive(selected);
  Count->SetActive(!selected);
}

void PrelevelDialogBooster::SwitchBoosterStatus() {
  AudioManager::Play(AudioTag::UiClick, PlayMode::Frame);  // only once, even if the buy button plays it
  engine::KillTweens(Host(), true);
  engine::PunchScale(Host(), engine::Vec3(0.1f), 0.3f);
  if (_count > 0)
    Select(!IsSelected());
  else
    OfferMore();
}

void PrelevelDialogBooster::OfferMore() {
  BuyResourcesDialog::Show(_type, [self = engine::Ref(*this)](auto) {
    if (self) self->OnNotEnoughDialogClosed();
  });
}

// Called when the offer has closed. Selects the item if the player has just bought some.
void PrelevelDialogBooster::OnNotEnoughDialogClosed() {
  UpdateBoosterCounts();
  if (_count > 0 && !IsSelected()) SwitchBoosterStatus();
  if (_parent) _parent->UpdateBoosterCounts();
}

}  // namespace game
