#include "app/scene_changes.h"

#include <string>

#include "adverts/ad_mediation_agent.h"
#include "adverts/advertising_manager.h"
#include "analytics/statistics_manager.h"
#include "app/start_scene_controller.h"
#include "board/level_builder.h"
#include "cash/cash_comfig_help.h"
#include "data/game_play_crash.h"
#include "engine/guard.h"
#include "shell/config_service.h"

namespace game {
namespace {

constexpr float BannerHeight = 1.23f;

// Whether the scene shows an advertising banner below the board. Simulated adverts have no banner.
bool HasBanner(Scenes scene) {
  return scene == Scenes::GamePlay && AdvertisingManager::HasAdverts() && !AdMediationAgent::Simulated &&
         AdvertisingManager::CanShowInterstitialWhenCompleteLevel(LevelBuilder::OpenedAttempt->LevelNo);
}

}  // namespace

Scenes SceneChanges::ResolveScene(Scenes scene) const {
  return scene == Scenes::Map && CashComfigHelp::IsCash ? Scenes::MapForCash : scene;
}

int SceneChanges::Level() const { return LevelBuilder::OpenedAttempt->LevelNo; }

void SceneChanges::OnSceneLeaving(Scenes from, Scenes to) {
  if (from == Scenes::GamePlay) {
    engine::RunGuarded("SceneChanges", ResetGamePlayCrash);  // the level has ended without a crash
    AdvertisingManager::HideBannerButtonClicked();
  }
  if (IsMap(to) && LevelBuilder::OpenedAttempt->IsTest) LevelBuilder::OpenedAttempt = Attempt{.LevelNo = 0};
  LevelBuilder::BackgroundAssetsLoaded = false;  // so that no hints appear behind the loading screen
  ConfigService::BannerHeight = HasBanner(to) ? BannerHeight : 0;
}

void SceneChanges::OnSceneEntered(Scenes from, Scenes to) {
  if (to == Scenes::GamePlay) {
    if (ConfigService::BannerHeight > 0) AdvertisingManager::ShowBannerButtonClicked();
    StatisticsManager::Notify(&IEventStatistics::OnLevelEnter, "LevelEnter",
                              std::to_string(LevelBuilder::OpenedAttempt->LevelNo), "0");
  }
  if (from == Scenes::Start && IsMap(to)) {
    const bool isFirstToday = StartSceneController::IsFirstOpenGameToday();  // also counts the day
    const bool isCashMode = to == Scenes::MapForCash;
    if (isFirstToday && !isCashMode) StatisticsManager::Notify(&IEventStatistics::OnLoginDaily, "LoginDaily");
  }
}

}  // namespace game
