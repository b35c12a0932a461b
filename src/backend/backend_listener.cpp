#include "backend/backend_listener.h"

#include "analytics/event_sender.h"
#include "backend/backend_caller.h"
#include "backend/progress_commands.h"
#include "backend/server_value.h"
#include "backend/session_commands.h"
#include "data/cloud_service.h"
#include "data/daily_bonus_helper.h"
#include "data/inventory_helper.h"
#include "data/level_helper.h"
#include "data/reset_manager.h"
#include "data/user_id_helper.h"

namespace game {
namespace {

void ReportCloudBackup() {
  EventSender::SendEventThreaded("CloudBackup", LevelHelper::Instance()->GetHighestLevelUserWon() + 1, {},
                                 std::to_string(UserIdHelper::Instance()->UserId));
}

}  // namespace

BackendListener::BackendListener() {
  InventoryHelper::Instance()->SyncRequested.Subscribe(
      *this, [](const std::function<void()>& onEnd) { BackendCaller::Send<SyncInventoryCommand>(onEnd); });
  SimpleSyncPropertiesDAO::Instance()->SendRequested.Subscribe(*this, ServerValue::Send);
  ResetManager::Instance()->AccountDataDeleted.Subscribe(*this,
                                                         [](int64_t) { ServerValue::MarkAllUnsynced(); });
  DailyBonusHelper::Instance()->ClaimRequested.Subscribe(*this,
                                                         [] { BackendCaller::Send<DailyClaimCommand>(); });
  CloudService::Instance()->PingRequested.Subscribe(*this, [] { BackendCaller::Send<PingCommand>(); });
  CloudService::Instance()->BackupFound.Subscribe(*this, ReportCloudBackup);
}

}  // namespace game
