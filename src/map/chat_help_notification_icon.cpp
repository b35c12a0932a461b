#include "map/chat_help_notification_icon.h"

#include "engine/fields.h"
#include "engine/label.h"

namespace game {
namespace {
const engine::Register<ChatHelpNotificationIcon> registered{"ChatHelpNotificationIcon"};
}

void ChatHelpNotificationIcon::Describe(engine::Fields& fields) { fields("CountText", CountText); }

void ChatHelpNotificationIcon::UpdateCount(int count) { CountText->SetText(std::to_string(count)); }

}  // namespace game
