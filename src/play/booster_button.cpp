#include "play/booster_button.h"

#include "data/booster_catalogue.h"
#include "data/inventory_helper.h"
#include "engine/fields.h"
#include "engine/label.h"
#include "engine/sprite.h"
#include "play/booster_manager.h"

namespace game {
namespace {
const engine::Register<BoosterButton> registered{"BoosterButton"};
}

std::string BoosterCountText(int count) { return count > 0 ? std::to_string(count) : "<size=150%>+</size>"; }

void BoosterButton::Describe(engine::Fields& fields) {
  fields("Type", Type);
  fields("Free", Free);
  fields("Locked", Locked);
  fields("Picture", Picture);
  fields("Count", Count);
  fields.Action("Click", [this] { Host().GetInParents<BoosterManager>()->ItemClicked(Type); });
}

void BoosterButton::OnStart() { Picture->Picture = engine::Picture(FindBooster(Type)->Icon); }

void BoosterButton::ShowCount() {
  Count->SetText(BoosterCountText(InventoryHelper::Instance()->GetItemAmount(Type)));
}

void BoosterButton::UpdateLock(int levelReached) {
  const bool locked = levelReached < FindBooster(Type)->UnlockLevel;
  Free->SetActive(!locked);
  Locked->SetActive(locked);
}

}  // namespace game
