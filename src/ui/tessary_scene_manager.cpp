#include "ui/tessary_scene_manager.h"

#include <iterator>

#include "adverts/advertising_manager.h"
#include "analytics/statistics_manager.h"
#include "app/focus_listener.h"
#include "app/start_scene_controller.h"
#include "board/level_builder.h"
#include "cash/cash_comfig_help.h"
#include "engine/chance.h"
#include "engine/guard.h"
#include "map/map_manager.h"
#include "shell/audio_manager.h"
#include "shell/config_service.h"
#include "shell/constants.h"
#include "shell/log_manager.h"
#include "ui/dialog_manager.h"

namespace game {
namespace {

const engine::Register<TessarySceneManager> registered{"TessarySceneManager"};

constexpr float BannerHeight = 1.23f;

bool IsBoard(Scenes scene) { return scene == Scenes::GamePlay || scene == Scenes::LevelEdit; }

// Whether the loaded scene can be seen.
bool IsReady(Scenes scene) {
  if (IsBoard(scene)) return LevelBuilder::BackgroundAssetsLoaded;
  return !IsMap(scene) || (MapManager::Instance() && MapManager::Instance()->IsMapReady());
}

LoadingType LevelHint() {
  using enum LoadingType;
  constexpr LoadingType first[] = {Rocket, Rocket, Bomb, Discoball, RocketBomb, DoubleBomb, RandomRocket};
  constexpr LoadingType later[] = {Bomb, Discoball, Rocket, DoubleBomb, RocketBomb, RandomRocket};
  const int level = LevelBuilder::Opened->LevelNo;
  if (level >= 1 && level <= int(std::size(first))) return first[level - 1];
  return later[engine::Chance::Looks().Range(0, int(std::size(later)))];
}

LoadingType ChooseLoadingType(Scenes from, Scenes to) {
  if (from == Scenes::GamePlay && IsMap(to)) return LoadingType::ToMap;
  if (from == Scenes::Start) return LoadingType::Initial;
  if (IsBoard(to) || from == Scenes::GamePlay) return LevelHint();
  return LoadingType::Default;
}

// Below the board of some levels stands a banner.
bool HasBanner(Scenes scene) {
  return scene == Scenes::GamePlay && AdvertisingManager::HasAdverts() &&
         AdvertisingManager::CanShowInterstitialWhenCompleteLevel(LevelBuilder::Opened->LevelNo);
}

// What is told of a scene that made the player wait.
void ReportEntry(Scenes from, Scenes to) {
  if (to == Scenes::GamePlay) {
    if (ConfigService::BannerHeight > 0) AdvertisingManager::ShowBannerButtonClicked();
    StatisticsManager::Tell(&IEventStatistics::OnLevelEnter, "LevelEnter",
                            std::to_string(LevelBuilder::Opened->LevelNo), "0");
  }
  if (IsMap(to) && from == Scenes::Start && StartSceneController::IsFirstOpenGameToday())
    StatisticsManager::Tell(&IEventStatistics::OnLoginDaily, "LoginDaily");
}

}  // namespace

std::string TessarySceneManager::GetSceneName(Scenes scene) {
  switch (scene) {
    case Scenes::LevelLoader:
      return "LevelLoaderScene";
    case Scenes::GamePlay:
      return "GamePlayScene";
    case Scenes::Start:
      return "StartScene";
    case Scenes::LevelEdit:
      return "LevelEditScene";
    case Scenes::MapForCash:
      return "NewMapSceneForCash";
    default:
      return "NewMapScene";
  }
}

void TessarySceneManager::Load(Scenes scene, std::string bottomLineKey) {
  if (scene == Scenes::Map && CashComfigHelp::IsCash) scene = Scenes::MapForCash;
  if (TessarySceneManager* manager = Instance()) {
    manager->StartRoutine(manager->LoadLevelAsync(scene, std::move(bottomLineKey)));
    return;
  }
  LogManager::Debug(LogTags::TessarySceneManager, "Fast loading scene {0}", scene);
  ResetBeforeLoad(scene);
  AudioManager::StopSong();
  engine::Loop::Instance()->LoadScene(GetSceneName(scene),
                                      [scene](bool loaded) { SwitchEnded(scene, loaded); });
}

void TessarySceneManager::ResetBeforeLoad(Scenes scene) {
  LogManager::Debug(LogTags::TessarySceneManager, "Resetting for scene {0}", scene);
  _isInLoading = true;
  SceneToBeLoaded = scene;
  if (DialogManager* dialogs = DialogManager::Instance()) dialogs->ClearAll(false);
  if (CurrentScene == Scenes::GamePlay)
    engine::Guarded("TessarySceneManager", FocusListener::ResetGamePlayCrash);
  LevelBuilder::BackgroundAssetsLoaded = false;
  ConfigService::BannerHeight = HasBanner(scene) ? BannerHeight : 0;
}

// The next load in line begins as soon as this has been said.
void TessarySceneManager::SwitchEnded(Scenes scene, bool loaded) {
  if (loaded) CurrentScene = scene;
  SceneToBeLoaded = Scenes::None;
  _isInLoading = false;
  LogManager::Debug(LogTags::TessarySceneManager, "Loading logic completed for scene {0}", scene);
}

engine::Routine TessarySceneManager::LoadLevelAsync(Scenes scene, std::string bottomLineKey) {
  LogManager::Debug(LogTags::TessarySceneManager, "Async loading scene {0}", scene);
  ++_waitingAsyncLoads;
  co_await engine::Until([] { return !IsInLoading(); });
  ResetBeforeLoad(scene);
  if (!LoadingScreenDisplayer::IsLoadingBeingDiplayed()) {
    if (CurrentScene == Scenes::GamePlay && IsMap(scene)) AdvertisingManager::HideBannerButtonClicked();
    if (LoadingScreenDisplayer* screen = LoadingScreenDisplayer::Instance())
      co_await screen->ShowLoading(ChooseLoadingType(CurrentScene, scene), {}, bottomLineKey);
  }
  AudioManager::StopSong();
  engine::Loop::Instance()->LoadScene(GetSceneName(scene));
  co_await engine::SceneLoad();
  const bool loaded = engine::Loop::Instance()->SceneName() == GetSceneName(scene);
  if (!loaded) LogManager::Error(LogTags::TessarySceneManager, "There is no scene {0}", GetSceneName(scene));
  if (DialogManager* dialogs = DialogManager::Instance()) dialogs->ClearAll(false);
  if (loaded && !IsReady(scene)) {
    co_await engine::Until([scene] { return IsReady(scene); });
    engine::Guarded("StatisticsManager", [scene] { ReportEntry(CurrentScene, scene); });
  }
  if (--_waitingAsyncLoads == 0) {
    HideLoading();
    co_await engine::Until([] { return !LoadingScreenDisplayer::IsBeingRead(); });
  }
  if (loaded && IsMap(scene)) co_await engine::Seconds(Constants::PointFiveSeconds);
  SwitchEnded(scene, loaded);
}

void TessarySceneManager::ShowLoading(LoadingType type) {
  if (LoadingScreenDisplayer* screen = LoadingScreenDisplayer::Instance()) screen->ShowLoading(type);
}

void TessarySceneManager::HideLoading() {
  if (LoadingScreenDisplayer* screen = LoadingScreenDisplayer::Instance()) screen->StartFadeOut();
}

}  // namespace game
