// Changes scenes, and shows the loading screen during scene changes and other long waits.
#pragma once

#include <functional>
#include <string>

#include "engine/hold.h"
#include "engine/routine.h"
#include "shell/persistent_singleton.h"
#include "ui/loading_screen_displayer.h"
#include "ui/scenes.h"

namespace game {

// Loads scenes behind a loading screen, which stays until the new scene is ready.
class TessarySceneManager : public PersistentSingleton<TessarySceneManager> {
 public:
  // Loads the scene. In cash mode, loads Scenes::MapForCash instead of Scenes::Map. If another scene is being
  // loaded, waits until that has ended. `bottomTextKey`: key of the text at the bottom of the loading screen
  // (see LoadingScreenDisplayer::ShowLoading).
  static void Load(Scenes scene, std::string bottomTextKey = {});

  // The current scene; during a scene change, the old one.
  static inline engine::PerRun<Scenes> CurrentScene{Scenes::Start};
  // Target of the scene change in progress, or None.
  static inline engine::PerRun<Scenes> SceneToBeLoaded{Scenes::None};
  // Whether a scene change is in progress. It ends when the new scene is ready.
  static bool IsInLoading() { return _isInLoading; }

  // Keeps the loading screen up while the returned hold exists. A new scene takes a hold in its OnCreated and
  // releases it when the scene is ready to be seen.
  [[nodiscard]] static engine::Hold HoldLoadingScreen();

  // Show and hide the loading screen without changing the scene, for anything else that the player has to
  // wait for. `onComplete` is called when the screen has disappeared. If a scene change still needs the
  // screen, it stays and `onComplete` is called immediately.
  static void ShowLoading(LoadingType type);
  static void HideLoading(std::function<void()> onComplete = {});

  // Returns the name of the scene's template.
  static std::string GetSceneName(Scenes scene);

 private:
  static void ResetBeforeLoad(Scenes scene);
  static void FinishSceneChange(Scenes scene, bool loaded);
  engine::Routine LoadLevelAsync(Scenes scene, std::string bottomTextKey);

  static inline engine::PerRun<bool> _isInLoading{false};
  engine::HoldCounter _loadingScreenHolds{"loading screen"};
  int _waitingAsyncLoads = 0;  // number of unfinished loads; the last one hides the loading screen
};

}  // namespace game
