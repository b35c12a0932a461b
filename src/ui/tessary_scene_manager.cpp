#include "ui/tessary_scene_manager.h"

#include <iterator>
#include <utility>

#include "engine/guard.h"
#include "shell/log_manager.h"
#include "ui/audio_manager.h"
#include "ui/dialog_manager.h"
#include "ui/scene_change_listener.h"

namespace game {
namespace {

const engine::Register<TessarySceneManager> registered{"TessarySceneManager"};

constexpr float MapMusicDelay = 0.5f;  // seconds

bool IsBoard(Scenes scene) { return scene == Scenes::GamePlay || scene == Scenes::LevelEdit; }

// Returns the hint for the current level: a fixed one for each of the first levels, then a random one.
LoadingType ChooseLevelHint() {
  using enum LoadingType;
  constexpr LoadingType firstHints[] = {Rocket,     Rocket,     Bomb,        Discoball,
                                        RocketBomb, DoubleBomb, RandomRocket};
  const int level = SceneChangeListener::CurrentLevel();
  return level >= 1 && level <= int(std::size(firstHints)) ? firstHints[level - 1] : RandomLevelHint();
}

LoadingType ChooseLoadingType(Scenes from, Scenes to) {
  if (from == Scenes::GamePlay && IsMap(to)) return LoadingType::ToMap;
  if (from == Scenes::Start) return LoadingType::Initial;
  if (IsBoard(to) || from == Scenes::GamePlay) return ChooseLevelHint();
  return LoadingType::Default;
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

void TessarySceneManager::Load(Scenes scene, std::string bottomTextKey) {
  if (const auto* listener = SceneChangeListener::Instance()) scene = listener->ResolveScene(scene);
  if (TessarySceneManager* manager = Instance()) {
    manager->StartRoutine(manager->LoadLevelAsync(scene, std::move(bottomTextKey)));
    return;
  }
  // Without a manager, there is no loading screen to wait for.
  LogManager::Debug(LogTags::TessarySceneManager, "Fast loading scene {0}", scene);
  ResetBeforeLoad(scene);
  AudioManager::StopSong();
  engine::Loop::Instance()->LoadScene(GetSceneName(scene),
                                      [scene](bool loaded) { FinishSceneChange(scene, loaded); });
}

void TessarySceneManager::ResetBeforeLoad(Scenes scene) {
  LogManager::Debug(LogTags::TessarySceneManager, "Resetting for scene {0}", scene);
  _isInLoading = true;
  SceneToBeLoaded = scene;
  if (DialogManager* dialogs = DialogManager::Instance()) dialogs->ClearAll(false);
  if (auto* listener = SceneChangeListener::Instance())
    engine::RunGuarded("SceneChangeListener", [&] { listener->OnSceneLeaving(CurrentScene, scene); });
}

// Ends the scene change. The next one can then begin.
void TessarySceneManager::FinishSceneChange(Scenes scene, bool loaded) {
  if (loaded) CurrentScene = scene;
  SceneToBeLoaded = Scenes::None;
  _isInLoading = false;
  LogManager::Debug(LogTags::TessarySceneManager, "Loading logic completed for scene {0}", scene);
}

// Loads any scene, not only a level. Waits for other scene changes first.
engine::Routine TessarySceneManager::LoadLevelAsync(Scenes scene, std::string bottomTextKey) {
  LogManager::Debug(LogTags::TessarySceneManager, "Async loading scene {0}", scene);
  ++_waitingAsyncLoads;
  co_await engine::Until([] { return !IsInLoading(); });
  ResetBeforeLoad(scene);
  if (!LoadingScreenDisplayer::IsLoadingBeingDiplayed()) {
    if (LoadingScreenDisplayer* screen = LoadingScreenDisplayer::Instance())
      co_await screen->ShowLoading(ChooseLoadingType(CurrentScene, scene), {}, bottomTextKey);
  }
  AudioManager::StopSong();
  engine::Loop::Instance()->LoadScene(GetSceneName(scene));
  co_await engine::UntilSceneLoaded();
  const bool loaded = engine::Loop::Instance()->SceneName() == GetSceneName(scene);
  if (!loaded) LogManager::Error(LogTags::TessarySceneManager, "There is no scene {0}.", GetSceneName(scene));
  if (DialogManager* dialogs = DialogManager::Instance()) dialogs->ClearAll(false);
  // The map and the board need time to get ready, and have taken a hold by now. The listener is only
  // called for them.
  if (loaded && _loadingScreenHolds.IsHeld()) {
    co_await engine::Until([this] { return _loadingScreenHolds.IsFree(); });
    if (auto* listener = SceneChangeListener::Instance())
      engine::RunGuarded("SceneChangeListener", [&] { listener->OnSceneEntered(CurrentScene, scene); });
  }
  --_waitingAsyncLoads;
  if (_waitingAsyncLoads == 0) {
    HideLoading();
    co_await engine::Until([] { return !LoadingScreenDisplayer::IsHintBeingRead(); });
  }
  // The map's music starts at the end of the scene change, when the loading screen has faded out.
  if (loaded && IsMap(scene)) co_await engine::Seconds(MapMusicDelay);
  FinishSceneChange(scene, loaded);
}

engine::Hold TessarySceneManager::HoldLoadingScreen() {
  TessarySceneManager* manager = Instance();
  return manager ? manager->_loadingScreenHolds.Take() : engine::Hold();
}

void TessarySceneManager::ShowLoading(LoadingType type) {
  if (LoadingScreenDisplayer* screen = LoadingScreenDisplayer::Instance()) screen->ShowLoading(type);
}

void TessarySceneManager::HideLoading(std::function<void()> onComplete) {
  const TessarySceneManager* manager = Instance();
  const bool isNeeded = manager && manager->_waitingAsyncLoads > 0;
  LoadingScreenDisplayer* screen = LoadingScreenDisplayer::Instance();
  if (screen && !isNeeded)
    screen->StartFadeOut(std::move(onComplete));
  else if (onComplete)
    onComplete();
}

}  // namespace game
