#include "social/nickname_commands.h"

#include "data/inventory_helper.h"
#include "data/inventory_item_type.h"
#include "shell/log_manager.h"
#include "social/social_helper.h"

namespace game {

void ChangeNicknameCommand::PerformSuccessOperation(Reply& reply) {
  LogManager::Debug(LogTags::NameChange, "ChangeNickname error = {0}", reply.error);
  _onComplete(reply.error);
  if (reply.error != NotNow) InventoryHelper::Instance()->SetUserType(UserType::USER_TYPE_NAME_CHANGED, true);
  if (reply.error == 0) SocialHelper::RefreshUser();
}

}  // namespace game
