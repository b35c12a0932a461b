#include "backend/game_reloader.h"

#include "board/level.h"
#include "board/level_builder.h"
#include "board/level_outcome.h"
#include "data/level_helper.h"
#include "data/life_status_helper.h"
#include "data/reset_manager.h"
#include "data/user_id_helper.h"
#include "engine/camera.h"
#include "engine/loop.h"
#include "engine/per_run.h"
#include "map/map_manager.h"
#include "play/goals_banner_dialog.h"
#include "play/tutorial_manager.h"
#include "shell/task.h"
#include "ui/dialog_manager.h"
#include "ui/fading_and_floating_text.h"
#include "ui/loading_screen_displayer.h"
#include "ui/tessary_scene_manager.h"
#include "ui/toast_manager.h"

namespace game {
namespace {

engine::PerRun<engine::RoutineHandle> reloading, wiping;
engine::PerRun<engine::Ref<MapManager>> outdatedMap;  // the map that was open at the last call of ReloadMap

bool IsChangingScenes() {
  return TessarySceneManager::IsInLoading() || LoadingScreenDisplayer::IsLoadingBeingDiplayed();
}

bool IsSceneReady() {
  const MapManager* map = MapManager::Instance();
  return !IsChangingScenes() &&
         (map ? map->IsMapReady() : TessarySceneManager::CurrentScene == Scenes::GamePlay);
}

// Returns the level in progress if it was started by the current account.
Level* OwnActiveLevel() {
  Level* level = LevelBuilder::ActiveLevel();
  const bool isOwn = level && level->Attempt.UserId == UserIdHelper::Instance()->UserId;
  return isOwn && level->Phase() == LevelPhase::Playing ? level : nullptr;
}

// Whether a dialog or a short message is open on the map, or the loading screen still covers it.
bool IsMapCovered() {
  const MapManager* map = MapManager::Instance();
  const LoadingScreenDisplayer* screen = LoadingScreenDisplayer::Instance();
  const ToastManager* toasts = ToastManager::Instance();
  return map && (DialogManager::AreThereActiveDialogs() || (screen && screen->RenderGroup->Host().Active()) ||
                 (toasts && toasts->ErrorMessage->Host().Active()));
}

// Waits until the scene can be changed. If the player is waiting for a request behind the loading screen, its
// result is shown next, so also waits until they have seen that result.
engine::Routine WaitUntilSceneCanChange() {
  bool isResultExpected = false;
  co_await engine::Until([&isResultExpected] {
    // If no scene is loading, the loading screen is shown for a request.
    if (LoadingScreenDisplayer::IsLoadingBeingDiplayed())
      isResultExpected = !TessarySceneManager::IsInLoading();
    return IsSceneReady() && !(isResultExpected && IsMapCovered());
  });
}

engine::Routine CloseBannerAndTutorial() {
  if (GoalsBannerDialog* banner = GoalsBannerDialog::Instance()) {
    // Deselects the boosters, so that the player isn't charged for them when the banner closes.
    if (Level* level = LevelBuilder::ActiveLevel()) level->Attempt.SpecialItems.clear();
    banner->SkipAnimation();
  }
  co_await engine::Until([] { return !GoalsBannerDialog::Instance(); });
  if (TutorialManager* tutorial = TutorialManager::Instance()) tutorial->RemoveSelf();
  co_await engine::Until([] { return !TutorialManager::Instance(); });
}

// Does nothing if the map was loaded in the meantime, for example after a login. Reloading it again would
// close the dialog with the result of the login.
engine::Routine ReloadMapLater() {
  co_await WaitUntilSceneCanChange();
  const MapManager* map = MapManager::Instance();
  const bool wasReloaded = map && map != outdatedMap->Get();
  if (wasReloaded) co_return;
  co_await CloseBannerAndTutorial();
  if (Level* level = OwnActiveLevel()) CancelAttempt(level->Attempt);
  TessarySceneManager::Load(Scenes::Map, "Refreshing");
}

engine::Routine WipeProgress() {
  co_await engine::Until([] { return !IsChangingScenes(); });
  ResetManager::Instance()->WipeAll();
  LifeStatusHelper::Instance()->Refill();
  engine::Loop::Instance()->LoadScene("InitialScene");
}

}  // namespace

void GameReloader::ReloadMapIfNeeded(bool success, bool clientChosen) {
  if (success && !clientChosen) ReloadMap();
}

void GameReloader::ReloadMap() {
  outdatedMap = MapManager::Instance();
  if (!reloading->Running()) reloading = StartTask(ReloadMapLater(), LifeTime::App);
}

bool GameReloader::IsMapOutdated() {
  const MapManager* map = MapManager::Instance();
  return map && map->CurrentLevelNo != LevelHelper::Instance()->GetHighestLevelUserWon() + 1;
}

void GameReloader::WipeAndRestart() {
  if (!wiping->Running()) wiping = StartTask(WipeProgress(), LifeTime::App);
}

}  // namespace game
