#include "app/focus_listener.h"

#include <functional>
#include <initializer_list>
#include <utility>

#include "analytics/event_sender.h"
#include "analytics/lumo_analytics.h"
#include "backend/command_manager.h"
#include "board/level_outcome.h"
#include "data/database_manager.h"
#include "data/game_play_crash.h"
#include "data/inventory_helper.h"
#include "data/life_status_helper.h"
#include "data/preference_keys.h"
#include "data/running_time.h"
#include "data/tessary_date_time.h"
#include "data/transaction.h"
#include "data/version_upgrade.h"
#include "engine/clock.h"
#include "engine/guard.h"
#include "engine/preferences.h"
#include "events/crown_rush_event_manager.h"
#include "events/general_event_manager.h"
#include "events/notifications.h"
#include "shell/focus.h"
#include "shell/log_manager.h"
#include "shell/tessary_native_tools.h"
#include "social/friends/login_utils.h"
#include "store/tessary_billing_helper.h"
#include "ui/force_update_message.h"
#include "ui/loading_screen_displayer.h"

namespace game {
namespace {

const engine::Register<FocusListener> registered{"FocusListener"};

constexpr double NewSessionAfterSeconds = 10 * 60;

double SecondsSinceStart() { return engine::Clock::Current().SecondsSinceStart(); }

void RunAllGuarded(std::initializer_list<std::function<void()>> steps) {
  engine::RunAllGuarded("FocusListener", steps);
}

void BackUpAndCloseDatabase() {
  DatabaseManager::Instance()->CreateDailyBackup();
  DatabaseManager::Instance()->Close();
}

// Moves the level-in-progress flag to the database. Older versions stored it in the preferences.
void MigrateCrashMark() {
  engine::Preferences& preferences = engine::Preferences::Current();
  if (!preferences.HasKey(PreferenceKeys::GAME_PLAY_CRASH)) return;
  SetGamePlayCrash();
  preferences.DeleteKey(PreferenceKeys::GAME_PLAY_CRASH);
  preferences.Save();
}

// Returns why the game server isn't notified that the game has returned to the foreground, or null if it has
// to be notified.
const char* FindReasonToSkipFocusCommands() {
  const bool busy = LoadingScreenDisplayer::IsLoadingBeingDiplayed();
  if (TessaryDateTime::RecordedServerTime() == 0 && VersionUpgrade::Instance()->IsNewInstall)
    return "there is no recorded server time";
  if (busy && TessaryBillingHelper::PurchaseInProgress()) return "there is an ongoing purchase";
  if (busy && LoginUtils::LoginInprogress) return "there is an ongoing facebook login";
  if (InventoryHelper::Instance()->IsDeltaSyncInProgress()) return "delta sync is in progress";
  return nullptr;
}

void HandleBackendCaller() {
  if (const char* reason = FindReasonToSkipFocusCommands())
    LogManager::Debug(LogTags::FocusListener, "Prevented focus in commands because {0}.", reason);
  else
    CommandManager::SendFocusInCommands();
}

}  // namespace

// Creates the listener. Cancels all notifications, because they are only for the time when the game isn't
// running.
void FocusListener::Init() {
  if (TessaryNativeTools* device = TessaryNativeTools::Instance()) device->CancelNotifications();
  engine::Node::Make("FocusListener").Add<FocusListener>();
}

void FocusListener::OnPause(bool paused) {
  LogManager::Debug(LogTags::FocusListener, "Game paused: {0}", paused);
  ++*FocusCounter;
  if (paused)
    FocusOut();
  else
    FocusIn();
}

// Saves the player's data first and closes the database last, because any step that reads the database opens
// it again.
void FocusListener::FocusOut() {
  const double sinceLastFocusOut = SecondsSinceStart() - std::exchange(_lastDateTime, SecondsSinceStart());
  TessaryNativeTools* device = TessaryNativeTools::Instance();
  RunAllGuarded({[this] { _wasLevelOpen = HasGamePlayCrash(); }, ResetGamePlayCrash,
                 RunningTime::SaveRunningTime, [] { LifeStatusHelper::Instance()->SaveBeforeFocus(); },
                 [] { GeneralEventManager::Instance()->SaveDuration(); },
                 [&] {
                   if (sinceLastFocusOut > NewSessionAfterSeconds) LumoAnalytics::UpdateSessionId();
                 },
                 [] { LumoAnalytics::Notify(&AnalyticsFacade::OnPause); },
                 [&] {
                   if (device && ForceUpdateMessageWasDisplayingBefore()) device->HideNativePopup();
                 },
                 Notifications::Prepare, BackUpAndCloseDatabase});
}

void FocusListener::FocusIn() {
  LastTimeFocused = engine::Loop::Instance()->Now();
  TessaryNativeTools* device = TessaryNativeTools::Instance();
  RunAllGuarded({[&] {
                   if (_wasLevelOpen) SetGamePlayCrash();
                 },
                 [] { LumoAnalytics::Notify(&AnalyticsFacade::OnResume); },
                 [&] {
                   if (ForceUpdateMessageWasDisplayingBefore()) ShowForceUpdateMessage();
                 },
                 [&] {
                   if (device) device->CancelNotifications();
                 },
                 HandleBackendCaller,
                 [] {
                   if (auto* store = TessaryBillingHelper::Instance()) store->RequestPaidPurchases();
                 },
                 [] { GeneralEventManager::Instance()->CheckDuration(); }});
}

void FocusListener::OnQuit() {
  RunAllGuarded({ResetGamePlayCrash, RunningTime::SaveRunningTime, EventSender::Dispose,
                 [] { LumoAnalytics::Notify(&AnalyticsFacade::StopSession); }, BackUpAndCloseDatabase,
                 LogManager::Quit});
}

void FocusListener::RestoreGamePlayCrash() {
  MigrateCrashMark();
  if (HasPendingWin()) return CrownRushEventManager::RestoreCrownStage();
  if (!HasGamePlayCrash()) return;
  LogManager::Debug(LogTags::FocusListener,
                    "One life and crown will be restored because of game play crash.");
  Transaction changes(*DatabaseManager::Instance());
  LifeStatusHelper::Instance()->IncreaseLife(true);
  CrownRushEventManager::RestoreCrownStage();
  ResetGamePlayCrash();
  changes.Commit();
}

}  // namespace game
