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

void SaveLives() { LifeStatusHelper::Instance()->SaveBeforeFocus(); }
void SaveEventTimes() { GeneralEventManager::Instance()->SaveDuration(); }
void CheckEventTimes() { GeneralEventManager::Instance()->CheckDuration(); }

void HideForceUpdateMessage() {
  TessaryNativeTools* device = TessaryNativeTools::Instance();
  if (device && ForceUpdateMessageWasDisplayingBefore()) device->HideNativePopup();
}

void ReopenForceUpdateMessage() {
  if (ForceUpdateMessageWasDisplayingBefore()) ShowForceUpdateMessage();
}

// Notifications are only for the time when the game isn't running.
void CancelNotifications() {
  if (TessaryNativeTools* device = TessaryNativeTools::Instance()) device->CancelNotifications();
}

void DeliverPaidPurchases() {
  if (TessaryBillingHelper* store = TessaryBillingHelper::Instance()) store->RequestPaidPurchases();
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

// Notifies the game server that the game has returned to the foreground.
void HandleBackendCaller() {
  if (const char* reason = FindReasonToSkipFocusCommands())
    LogManager::Debug(LogTags::FocusListener, "Prevented focus in commands because {0}.", reason);
  else
    CommandManager::SendFocusInCommands();
}

}  // namespace

void FocusListener::Init() {
  CancelNotifications();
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
  const double now = SecondsSinceStart();
  const bool startsSession = now - _lastFocusOutAt > NewSessionAfterSeconds;
  _lastFocusOutAt = now;
  RunAllGuarded({
      [this] { _wasLevelOpen = HasGamePlayCrash(); },  // the flag exists while a level is in progress
      ResetGamePlayCrash,  // the system may end a game in the background, which isn't a crash
      RunningTime::SaveRunningTime,
      SaveLives,
      SaveEventTimes,
      [startsSession] {
        if (startsSession) LumoAnalytics::UpdateSessionId();
      },
      [] { LumoAnalytics::Notify(&AnalyticsFacade::OnPause); },
      HideForceUpdateMessage,
      Notifications::Prepare,
      BackUpAndCloseDatabase,
  });
}

void FocusListener::FocusIn() {
  LastTimeFocused = engine::Loop::Instance()->Now();
  RunAllGuarded({
      [this] {
        if (_wasLevelOpen) SetGamePlayCrash();  // restores the flag that FocusOut has deleted
      },
      [] { LumoAnalytics::Notify(&AnalyticsFacade::OnResume); },
      ReopenForceUpdateMessage,
      CancelNotifications,
      HandleBackendCaller,
      DeliverPaidPurchases,
      CheckEventTimes,
  });
}

void FocusListener::OnQuit() {
  RunAllGuarded({
      ResetGamePlayCrash,
      RunningTime::SaveRunningTime,
      EventSender::Dispose,
      [] { LumoAnalytics::Notify(&AnalyticsFacade::StopSession); },
      BackUpAndCloseDatabase,
      LogManager::Quit,
  });
}

// Called at startup. If the level-in-progress flag ("GamePlayCrash") still exists, the game has crashed
// during a level.
void FocusListener::RestoreGamePlayCrash() {
  MigrateCrashMark();
  // A pending win has already given back the life.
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
