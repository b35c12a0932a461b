#include "backend/command_manager.h"

#include "analytics/lumo_analytics.h"
#include "backend/backend_caller.h"
#include "backend/game_reloader.h"
#include "backend/progress_commands.h"
#include "backend/server_value.h"
#include "backend/session_commands.h"
#include "backend/sync_full_command.h"
#include "board/level_outcome.h"
#include "data/daily_bonus_helper.h"
#include "data/preference_keys.h"
#include "data/tessary_date_time.h"
#include "data/user_id_helper.h"
#include "engine/preferences.h"
#include "events/event_commands.h"
#include "league/champions_league_helper.h"
#include "league/cl_commands.h"
#include "shell/task.h"
#include "social/team_change_command.h"
#include "ui/tessary_scene_manager.h"

namespace game {
namespace {

const LevelListener winListener{LevelStep::SendWin,
                                [](const LevelOutcome&) { CommandManager::SendLevelWinCommands(); }};

void AddProgressCommands(CommandList& commands) {
  commands.Add<SyncLevelCommand>();
  commands.Add<SyncInventoryCommand>();
  commands.Add<CLSyncLevelCommand>();
}

void AddClCommands(CommandList& commands, bool isMapOpen) {
  using League = ChampionsLeagueHelper;
  if (isMapOpen || League::ShouldCheckChampionsLeague() || League::Status() == ClStatusType::CONNECTED)
    League::AddStatusCommand(commands);
}

void AddAutoLoginIdCommand(CommandList& commands) {
  if (UserIdHelper::Instance()->UserId <= 0) return;
  const std::string id = LumoAnalytics::GetDeviceId();
  if (id != engine::Preferences::Current().GetString(PreferenceKeys::LAST_DEVICE_ID))
    commands.Add<AutoLoginIdCommand>(id);
}

}  // namespace

void CommandManager::SendGameStartCommands() {
  const bool isMapOpen = IsMap(TessarySceneManager::CurrentScene);
  if (!isMapOpen && !IsMap(TessarySceneManager::SceneToBeLoaded)) return;
  if (isMapOpen) _hasSentProgress = false;  // the progress may have changed since the map was opened
  if (!TessaryDateTime::IsSet()) return SendPing();
  if (UserIdHelper::Instance()->IsProgressMissing()) return SyncFullCommand::Synchronise(OnSyncCompleted);
  CommandList commands;
  AddSyncCommands(commands);
  AddClCommands(commands, isMapOpen);
  AddEventCommands(commands);
  if (!isMapOpen) AddAutoLoginIdCommand(commands);
  if (!TeamChangeCommand::TeamChangedActionList().empty()) commands.Add<TeamChangeCommand>();
  // AddSyncCommands has left out commands that were sent shortly before. The next call includes them again.
  _hasRequestedServerInfo = false;
  _hasSentProgress = false;
  BackendCaller::Send(std::move(commands));
}

// Called after a synchronisation. If this device's progress was kept, sends the game start commands. If the
// server's progress was chosen, reloads the map, which also sends them.
void CommandManager::OnSyncCompleted(bool success, bool clientChosen) {
  if (success && clientChosen) return SendGameStartCommands();
  GameReloader::ReloadMapIfNeeded(success, clientChosen);
}

void CommandManager::StartFullSync() {
  if (!_fullSync->Running()) _fullSync = StartTask(FullSyncLater(), LifeTime::App);
}

engine::Routine CommandManager::FullSyncLater() {
  co_await engine::Until([] { return _syncDelay->IsOver(); });
  _syncDelay->Begin();
  const auto hasEnded = std::make_shared<bool>(false);  // becomes true, because every command ends
  SyncFullCommand::Synchronise([hasEnded](bool success, bool clientChosen) {
    *hasEnded = true;
    OnSyncCompleted(success, clientChosen);
  });
  co_await engine::Until([hasEnded] { return *hasEnded; });
}

void CommandManager::SendPing() {
  _hasRequestedServerInfo = true;
  CommandList commands;
  commands.Add<GetInfoCommand>();
  commands.Add<PingCommand>();
  BackendCaller::Send(std::move(commands));
}

void CommandManager::SendFocusInCommands() { SendPing(); }

void CommandManager::SendLevelWinCommands() {
  _hasSentProgress = true;
  CommandList commands;
  AddProgressCommands(commands);
  BackendCaller::Send(std::move(commands));
}

void CommandManager::AddSyncCommands(CommandList& commands) {
  if (!_hasRequestedServerInfo) commands.Add<GetInfoCommand>();
  if (!_hasSentProgress) AddProgressCommands(commands);
  ServerValue::AddUnsynced(commands);  // includes SyncChestCommand
  if (DailyBonusHelper::Instance()->IsDailyBonusWaitingForClaim()) commands.Add<DailyClaimCommand>();
}

}  // namespace game
