#include "backend/session_commands.h"

#include "backend/backend_caller.h"
#include "backend/command_manager.h"
#include "backend/server_counter.h"
#include "backend/support_commands.h"
#include "data/cloud_service.h"
#include "data/daily_bonus_helper.h"
#include "data/fast_properties_helper.h"
#include "data/inventory_helper.h"
#include "data/preference_keys.h"
#include "data/server_info_data_helper.h"
#include "data/support_helper.h"
#include "data/tessary_date_time.h"
#include "data/user_id_helper.h"
#include "engine/format.h"
#include "engine/per_run.h"
#include "engine/preferences.h"
#include "shell/addresses.h"
#include "shell/constants.h"
#include "shell/log_manager.h"
#include "shell/task.h"
#include "social/social_session.h"
#include "ui/force_update_message.h"

namespace game {
namespace {

using wire::ServerCommandFlags;

// --- Ping ---

// Number of failures after which a ping isn't retried any more. The count then starts again. Successful pings
// don't reset it.
constexpr int MaxPingFailures = 3;
engine::PerRun<int> pingFailures{0};

engine::Routine RetryPing() {
  co_await engine::Seconds(0.5f);
  BackendCaller::Send<PingCommand>();
}

void SendLogs() {
  LogManager::Debug(LogTags::PingReply, "Forced log requested.");
  LogManager::CompressAsync([](bool zipped, const std::string& path) {
    LogManager::Debug(LogTags::PingReply, "Forced log compress result: {0}", zipped);
    if (zipped) BackendCaller::Send<SupportCommand>(Key("LogMailbox"), "FORCED Ticket", path);
  });
}

void ProcessRequestedCommands(int command) {
  if (command & ServerCommandFlags::UploadLogFiles) SendLogs();
  if (command & ServerCommandFlags::ClearCloudBackup) CloudService::Instance()->ClearCloudData();
}

void ProcessFeatureFlags(int command) {
  SupportHelper::IsHelpDeskEnabledByBackend = (command & ServerCommandFlags::ShowHelpDesk) != 0;
  SocialSession::SingleConnectionEndpoint = (command & ServerCommandFlags::UseSingleConnection) != 0;
  engine::Preferences::Current().SetInt(PreferenceKeys::NOTIFICATIONS_FLAG,
                                        (command & ServerCommandFlags::AllowNotifications) != 0);
}

// --- Version ---

void ShowForceUpdateMessageIfNecessary() {
  const std::string& oldest = ServerInfoDataHelper::Instance()->ClientMinVersion;
  const bool isTooOld =
      engine::ToNumber<int>(Constants::ClientVersion) < engine::ToNumber<int>(oldest).value_or(0);
  if (isTooOld)
    ShowForceUpdateMessage();
  else
    CancelForceUpdateMessage();
}

}  // namespace

void PingCommand::PerformSuccessOperation(Reply& reply) {
  if (IsOutdated()) return;
  // Without the server's time, SendGameStartCommands would send another ping, in an endless loop.
  if (reply.serverTime <= 0) throw wire::Error("the server time is missing");
  ProcessRequestedCommands(reply.command);
  ProcessFeatureFlags(reply.command);
  TessaryDateTime::UpdateServerTimeAndResetEarnedLifeCount(reply.serverTime, {});
  // Skip the comparison while merged balances are being sent to the server, but for five seconds at most.
  if (InventoryHelper::Instance()->IsDeltaSyncInProgress()) return;
  if (ServerCounter::Compare(reply.lastDeviceId, reply.syncId) == SyncState::UpToDate) {
    CommandManager::ResetSyncDelay();
    return CommandManager::SendGameStartCommands();
  }
  LogManager::Debug(LogTags::PingReply,
                    "Full sync needed: local syncId {0}, server syncId {1} from device {2}",
                    FastPropertiesHelper::Instance()->SyncId(), reply.syncId, reply.lastDeviceId);
  CommandManager::StartFullSync();
}

void PingCommand::FailedAndNoReply(bool) {
  TessaryDateTime::GoOffline();
  if (++*pingFailures < MaxPingFailures)
    StartTask(RetryPing(), LifeTime::App);
  else
    pingFailures = 0;
}

void GetInfoCommand::PerformSuccessOperation(Reply& reply) {
  if (IsOutdated()) return;
  ServerInfoDataHelper::Instance()->UpdateServerInfo(reply);
  DailyBonusHelper::Instance()->InformDailyBonusAvailability(reply.dailyBonus == 1);
  ShowForceUpdateMessageIfNecessary();
}

void GetInfoCommand::FailedAndNoReply(bool) { ShowForceUpdateMessageIfNecessary(); }

void AutoLoginIdCommand::PerformSuccessOperation(Reply& reply) {
  if (reply.status > 0) engine::Preferences::Current().SetString(PreferenceKeys::LAST_DEVICE_ID, _id);
}

}  // namespace game
