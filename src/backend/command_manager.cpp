#include "backend/command_manager.h"

#include "analytics/lumo_analytics.h"
#include "app/tessary_scene_manager.h"
#include "backend/backend_caller.h"
#include "backend/progress_commands.h"
#include "backend/session_commands.h"
#include "board/level_outcome.h"
#include "data/chest_helper.h"
#include "data/daily_bonus_helper.h"
#include "data/preference_keys.h"
#include "data/user_id_helper.h"
#include "engine/preferences.h"
#include "shell/tessary_date_time.h"

namespace game {
namespace {

const LevelListener telling{LevelStep::SendWin,
                            [](const LevelOutcome&) { CommandManager::SendLevelWinCommands(); }};

void AddProgress(CommandList& commands) {
  commands.Add<SyncLevelCommand>();
  commands.Add<SyncInventoryCommand>();
}

}  // namespace

void CommandManager::SendGameStartCommands() {
  const bool focusIn = TessarySceneManager::CurrentScene == Scenes::Map;
  if (!focusIn && TessarySceneManager::SceneToBeLoaded != Scenes::Map) return;
  if (focusIn) _isLevelWinCommandsCalled = false;
  if (!TessaryDateTime::IsSet()) return SendPing();
  CommandList commands;
  AddSyncCommands(commands);
  AddAutoLoginIdCommand(commands, focusIn);
  _isServerInfoCalledWithPing = false;
  _isLevelWinCommandsCalled = false;
  BackendCaller::Send(std::move(commands));
}

void CommandManager::SendPing() {
  _isServerInfoCalledWithPing = true;
  CommandList commands;
  commands.Add<GetInfoCommand>();
  commands.Add<PingCommand>();
  BackendCaller::Send(std::move(commands));
}

void CommandManager::SendFocusInCommands() { SendPing(); }

void CommandManager::SendLevelWinCommands() {
  _isLevelWinCommandsCalled = true;
  CommandList commands;
  AddProgress(commands);
  BackendCaller::Send(std::move(commands));
}

void CommandManager::AddSyncCommands(CommandList& commands) {
  if (!_isServerInfoCalledWithPing) commands.Add<GetInfoCommand>();
  if (!_isLevelWinCommandsCalled) AddProgress(commands);
  if (!ChestHelper::Instance()->IsTavoChestSynced()) commands.Add<SyncChestCommand>();
  if (DailyBonusHelper::Instance()->IsDailyBonusWaitingForClaim()) commands.Add<DailyClaimCommand>();
}

void CommandManager::AddAutoLoginIdCommand(CommandList& commands, bool focusIn) {
  if (focusIn || UserIdHelper::Instance()->UserId <= 0) return;
  const std::string& id = *LumoAnalytics::AdvertisingId;
  if (id != engine::Preferences::Current().GetString(PreferenceKeys::LAST_DEVICE_ID))
    commands.Add<AutoLoginIdCommand>(id);
}

}  // namespace game
