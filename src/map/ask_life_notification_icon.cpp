#include "map/ask_life_notification_icon.h"

#include "data/fast_properties_helper.h"
#include "engine/fields.h"
#include "engine/label.h"
#include "engine/sprite.h"

namespace game {
namespace {
const engine::Register<AskLifeNotificationIcon> registered{"AskLifeNotificationIcon"};
}

void AskLifeNotificationIcon::Describe(engine::Fields& fields) {
  fields("CountText", CountText);
  fields("CountBackground", CountBackground);
}

void AskLifeNotificationIcon::UpdateCount(int count) {
  if (!FastPropertiesHelper::Instance()->IsInSocialTeam()) count = 0;
  CountText->SetText(std::to_string(count));
  CountText->Host().SetActive(count > 0);
  CountBackground->SetEnabled(count > 0);
}

}  // namespace game
