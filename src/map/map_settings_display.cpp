#include "map/map_settings_display.h"

#include "data/support_helper.h"
#include "engine/fields.h"

namespace game {
namespace {

const engine::Register<MapSettingsDisplay> registered{"MapSettingsDisplay"};

constexpr float HelpDeskDelay = 2;  // seconds until the number of unread replies is known

}  // namespace

void MapSettingsDisplay::Describe(engine::Fields& fields) {
  fields("NotificationIndicator", NotificationIndicator);
}

engine::Routine MapSettingsDisplay::ShowUnreadRepliesLater() {
  co_await engine::Seconds(HelpDeskDelay);
  NotificationIndicator->SetActive(SupportHelper::HelpDeskUnreadMessageCount > 0);
}

}  // namespace game
