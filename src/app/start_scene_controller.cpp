#include "app/start_scene_controller.h"

#include <algorithm>
#include <cstdint>
#include <functional>
#include <initializer_list>
#include <string>
#include <string_view>

#include "analytics/quintera_ab.h"
#include "app/focus_listener.h"
#include "backend/consent_helper.h"
#include "board/level_builder.h"
#include "board/level_outcome.h"
#include "cash/cash_comfig_help.h"
#include "data/cloud_service.h"
#include "data/inventory_helper.h"
#include "data/level_helper.h"
#include "data/preference_keys.h"
#include "data/support_helper.h"
#include "data/user_id_change_listener.h"
#include "data/user_id_helper.h"
#include "data/user_settings.h"
#include "data/version_upgrade.h"
#include "engine/clock.h"
#include "engine/fields.h"
#include "engine/format.h"
#include "engine/guard.h"
#include "engine/label.h"
#include "engine/preferences.h"
#include "engine/texts.h"
#include "events/general_event_manager.h"
#include "map/map_manager.h"
#include "shell/constants.h"
#include "shell/log_manager.h"
#include "shell/tessary_native_tools.h"
#include "social/bad_word_controller.h"
#include "social/emoji_helper.h"
#include "social/friends/facebook_image_utils.h"
#include "store/sales_data.h"
#include "ui/loading_screen_displayer.h"
#include "ui/tessary_scene_manager.h"

namespace game {
namespace {

const engine::Register<StartSceneController> registered{"StartSceneController"};

constexpr std::string_view openGameTime = "OpenGameTime", openGameDays = PreferenceKeys::OPEN_GAME_DAYS;
constexpr int64_t SecondsPerDay = 24 * 60 * 60;

void RunAllGuarded(std::initializer_list<std::function<void()>> steps) {
  engine::RunAllGuarded("StartSceneController", steps);
}

double SecondsSinceStart() { return engine::Clock::Current().SecondsSinceStart(); }

bool IsSameDay(int64_t a, int64_t b) { return a / SecondsPerDay == b / SecondsPerDay; }

// Returns the first scene: the first level for new players, the map for all others. The map is also shown if
// the player's progress is missing, because the map requests it from the server.
Scenes PrepareFirstScene() {
  if (LevelHelper::Instance()->GetHighestLevelUserWon() > 0 || UserIdHelper::Instance()->IsProgressMissing())
    return Scenes::Map;
  LevelBuilder::OpenedAttempt = Attempt{.StartType = Attempt::Automatic};
  return Scenes::GamePlay;
}

// Prepares everything that doesn't need the player's consent.
void PrepareGame() {
  SupportHelper::IsHelpDeskEnabledByBackend = true;
  const std::string language = UserSettings::Instance()->GetLanguage();
  LogManager::Debug(LogTags::GameStarter, "Initting game with language {0}", language);
  engine::SetLanguage(language);
  RunAllGuarded({
      SalesData::ReadSalesData,
      SalesData::RefreshFromBackend,
      BadWordController::Init,
      [] { VersionUpgrade::Instance()->CheckVersionUpgrade(); },
      FocusListener::RestoreGamePlayCrash,
      [] { GeneralEventManager::Instance()->Init(); },
      FinishPendingWin,
      FacebookImageUtils::ClearTemporaryImages,
      EmojiHelper::LoadEmojiLib,
  });
  LoadingScreenDisplayer::Instance()->InstantFade = true;
}

// Requests the A/B tests in which the player takes part. Without an account this is done after the login
// instead.
void RequestABTests() {
  if (UserIdHelper::Instance()->UserId > 0) QuinteraAB::FetchABTests();
}

bool IsCashModeKnown() {
  return CashComfigHelp::RegisterStatus != ServiceRegisterStatus::NotComplete &&
         CashComfigHelp::LoginStatus != ServiceLoginStatus::NotComplete;
}

}  // namespace

void StartSceneController::Describe(engine::Fields& fields) { fields("InfoText", InfoText); }

void StartSceneController::OnCreated() {
  LogManager::Debug(LogTags::GameStarter, "Start Scene Started @:{0}", SecondsSinceStart());
  if (!IsEnvironmentValid()) {
    InfoText->SetText("Reinstall game! Updated to wrong environment");
    InfoText->Host().SetActive(true);
    return;
  }
  LogManager::Debug(LogTags::GameStarter, "Native tools inittied: {0}",
                    TessaryNativeTools::Instance()->GetPrivateFolder());
  ConsentHelper& consent = *ConsentHelper::Instance();
  consent.AddConsentAcceptCallback([self = engine::Ref<StartSceneController>(*this)] {
    if (self) self->LoadNext();
  });
  PrepareGame();
  if (consent.ShouldShowConsentPopup())
    consent.ShowConsentPopup();
  else
    LoadNext();
}

// Checks that the stored data belongs to this build: data of the test environment and data of real players
// must never mix.
bool StartSceneController::IsEnvironmentValid() {
  engine::Preferences& preferences = engine::Preferences::Current();
  const int current = Constants::IsLumoDev ? 0 : 1;
  const int saved = preferences.GetInt(PreferenceKeys::ENVIRONMENT, -1);
  LogManager::Debug(LogTags::GameStarter, "Current Environment:{0} Saved Environment:{1}", current, saved);
  if (saved == current) return true;
  if (saved != -1) {
    LogManager::Error(
        LogTags::GameStarter,
        "!! Environment Changed !! Last Saved is:{0}. Current environment is:{1}. 0:Dev 1:Prod ", saved,
        current);
    return false;
  }
  preferences.SetInt(PreferenceKeys::ENVIRONMENT, current);
  preferences.Save();
  return true;
}

// Starts the remaining services, then the game. If the consent pop-up is due, called when the player has
// accepted it.
void StartSceneController::LoadNext() {
  RunAllGuarded({
      [] { CloudService::Instance()->StartCloudService(); },
      FocusListener::Init,
      [] { InventoryHelper::Instance()->SetInitialValues(); },
      UserIdChangeListener::UserIdChanged,
      [] { ConsentHelper::Instance()->SendConsentData(); },
      RequestABTests,
  });
  LoadingScreenDisplayer::Instance()->ShowLoading(LoadingType::Initial);
  StartRoutine(GameStarterRoutine());
}

// Opens the map or a level as soon as it is known whether the game runs in cash mode.
engine::Routine StartSceneController::GameStarterRoutine() {
  LogManager::Debug(LogTags::GameStarter, "Start Scene Loading Next Started @:{0}", SecondsSinceStart());
  co_await engine::Until(IsCashModeKnown);
  if (OpensLevelLoader)
    MapManager::OpenLevelLoader();
  else
    TessarySceneManager::Load(PrepareFirstScene());
  LoadingScreenDisplayer::Instance()->InstantFade = false;
}

// Hides the device's consent pop-up while the game is in the background.
void StartSceneController::OnPause(bool paused) {
  if (!ConsentHelper::Instance()->ShouldShowConsentPopup()) return;
  if (paused)
    TessaryNativeTools::Instance()->HideNativePopup();
  else
    ConsentHelper::Instance()->ShowConsentPopup();
}

// Also stores the time of the first start of each day, and counts these days.
bool StartSceneController::IsFirstOpenGameToday() {
  engine::Preferences& preferences = engine::Preferences::Current();
  const int64_t now = engine::Clock::Current().LocalSeconds();
  const auto last = engine::ToNumber<int64_t>(preferences.GetString(openGameTime));
  if (last && now - *last < 2) return true;  // called again for the same start, or the clock was set back
  if (last && IsSameDay(now, *last)) return false;
  preferences.SetString(openGameTime, std::to_string(now));
  // If only the stored time is missing, today may already have been counted.
  const bool isNewDay = last || !preferences.HasKey(openGameDays);
  if (isNewDay) preferences.SetInt(openGameDays, preferences.GetInt(openGameDays) + 1);
  return true;
}

}  // namespace game
