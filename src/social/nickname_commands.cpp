#include "social/nickname_commands.h"

#include "data/inventory_helper.h"
#include "shell/log_manager.h"

namespace game {

void ChangeNicknameCommand::PerformSuccessOperation(Reply& reply) {
  LogManager::Debug(LogTags::NameChange, "ChangeNickname error = {0}", reply.error);
  _onComplete(reply.error);
  if (reply.error != NotNow) InventoryHelper::Instance()->SetUserType(UserType::USER_TYPE_NAME_CHANGED, true);
}

}  // namespace game
