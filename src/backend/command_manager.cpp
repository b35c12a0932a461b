#include "backend/command_manager.h"

#include "analytics/lumo_analytics.h"
#include "backend/backend_caller.h"
#include "backend/progress_commands.h"
#include "backend/session_commands.h"
#include "board/level_outcome.h"
#include "data/chest_helper.h"
#include "data/daily_bonus_helper.h"
#include "data/fast_properties_helper.h"
#include "data/preference_keys.h"
#include "data/user_id_helper.h"
#include "engine/preferences.h"
#include "events/event_commands.h"
#include "events/general_event_manager.h"
#include "events/team_chest_commands.h"
#include "events/team_chest_event_manager.h"
#include "events/team_tournament_commands.h"
#include "events/team_tournament_event_manager.h"
#include "league/champions_league_helper.h"
#include "league/cl_commands.h"
#include "league/st_commands.h"
#include "league/star_tournament_event_manager.h"
#include "shell/tessary_date_time.h"
#include "social/team_change_command.h"
#include "ui/tessary_scene_manager.h"

namespace game {
namespace {

const LevelListener telling{LevelStep::SendWin,
                            [](const LevelOutcome&) { CommandManager::SendLevelWinCommands(); }};

void AddProgress(CommandList& commands) {
  commands.Add<SyncLevelCommand>();
  commands.Add<SyncInventoryCommand>();
  commands.Add<CLSyncLevelCommand>();
}

// A chest that was opened and that the server doesn't know of; and how the chest of another team stands.
void AddTcCommands(CommandList& commands) {
  const TeamChestEventManager* chest = GeneralEventManager::TeamChest();
  if (!chest) return;
  const int64_t claimed = TeamChestEventManager::ClaimedTeamId(), team = UserIdHelper::Instance()->TeamId();
  if (claimed != 0) commands.Add<TcClaimCommand>(claimed, chest->EventId());
  if (team != claimed && FastPropertiesHelper::Instance()->IsInSocialTeam())
    commands.Add<TcGetStatusCommand>(team, chest->EventId());
}

// How the player's team stands in its tournament, unless it plays and the server has said so last.
void AddTtCommands(CommandList& commands) {
  using Manager = TeamTournamentEventManager;
  Manager::InsertTempEvents();
  if (!FastPropertiesHelper::Instance()->IsInSocialTeam()) return;
  const Manager* tournament = GeneralEventManager::TeamTournament();
  if (tournament && tournament->Status() == Manager::StatusOver) {
    GeneralEventManager::Instance()->ProcessEligibleEvents(GeneralEventManager::TEAM_TOURNAMENT);
    tournament = GeneralEventManager::TeamTournament();
  }
  const bool plays = tournament && tournament->Status() > Manager::StatusOpen && tournament->Duration() > 0;
  if (plays && !tournament->IsThrottled()) return;
  commands.Add<TtGetStatusCommand>(tournament ? tournament->EventId() : 0,
                                   tournament ? tournament->GroupId() : 0,
                                   UserIdHelper::Instance()->TeamId());
}

// A star tournament whose prize is taken makes room for the next one.
void AddStCommands(CommandList& commands) {
  using Manager = StarTournamentEventManager;
  Manager::InsertTempEvents();
  const Manager* tournament = GeneralEventManager::StarTournament();
  if (tournament && tournament->IsClaimed()) {
    GeneralEventManager& events = *GeneralEventManager::Instance();
    events.ResetAndRemoveEvent(GeneralEventManager::STAR_TOURNAMENT, tournament->EventId());
    events.ProcessEligibleEvents(GeneralEventManager::STAR_TOURNAMENT);
    tournament = nullptr;
  }
  const int64_t groupId = tournament ? tournament->GroupId() : 0;
  commands.Add<StGetStatusCommand>(groupId, groupId == 0);
}

void AddEventCommands(CommandList& commands, bool focusIn) {
  commands.Add<GetEventsCommand>(focusIn);
  AddTcCommands(commands);
  AddTtCommands(commands);
  AddStCommands(commands);
}

void AddClCommands(CommandList& commands, bool focusIn) {
  using League = ChampionsLeagueHelper;
  if (focusIn)
    League::CheckStatusCommandOnTime(commands);
  else if (League::ShouldCheckChampionsLeague() || League::Status() == ClStatusType::CONNECTED)
    League::CheckStatusCommandOnMapLoad(commands);
}

void AddAutoLoginIdCommand(CommandList& commands) {
  if (UserIdHelper::Instance()->UserId <= 0) return;
  const std::string id = LumoAnalytics::GetDeviceId();
  if (id != engine::Preferences::Current().GetString(PreferenceKeys::LAST_DEVICE_ID))
    commands.Add<AutoLoginIdCommand>(id);
}

}  // namespace

void CommandManager::SendGameStartCommands() {
  const bool focusIn = TessarySceneManager::CurrentScene == Scenes::Map;
  if (!focusIn && TessarySceneManager::SceneToBeLoaded != Scenes::Map) return;
  if (focusIn) _isLevelWinCommandsCalled = false;
  if (!TessaryDateTime::IsSet()) return SendPing();
  CommandList commands;
  AddSyncCommands(commands);
  AddClCommands(commands, focusIn);
  AddEventCommands(commands, focusIn);
  if (!focusIn) AddAutoLoginIdCommand(commands);
  if (!TeamChangeCommand::TeamChangedActionList().empty()) commands.Add<TeamChangeCommand>();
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

}  // namespace game
