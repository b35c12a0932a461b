// Changes the scene.
#pragma once

#include <functional>
#include <string>

#include "engine/hold.h"
#include "engine/routine.h"
#include "shell/survivor.h"
#include "ui/loading_screen_displayer.h"
#include "ui/scenes.h"

namespace game {

// Loads one scene after the other behind a loading screen, and keeps the screen until the new scene is ready.
class TessarySceneManager : public Survivor<TessarySceneManager> {
 public:
  // Goes to that scene; the map has another one in cash mode. Loads that are asked for meanwhile follow in
  // turn. `bottomLineKey` names the words on the loading screen, if not the usual ones.
  static void Load(Scenes scene, std::string bottomLineKey = {});

  // The scene on the screen; during a change still the old one.
  static inline engine::PerRun<Scenes> CurrentScene{Scenes::Start};
  // Where a change that is under way leads, or None.
  static inline engine::PerRun<Scenes> SceneToBeLoaded{Scenes::None};
  // A change is under way, until the new scene is ready.
  static bool IsInLoading() { return _isInLoading; }

  // A new scene that isn't ready to be seen keeps this from its OnCreated on: so long the loading screen
  // stays.
  [[nodiscard]] static engine::Hold HoldLoadingScreen();

  // The loading screen alone, for whatever else the player has to wait for. The action runs when it has gone.
  // While a new scene isn't ready yet, the screen belongs to that: it stays, and the action runs at once.
  static void ShowLoading(LoadingType type);
  static void HideLoading(std::function<void()> onComplete = {});

  // The template of a scene.
  static std::string GetSceneName(Scenes scene);

 private:
  static void ResetBeforeLoad(Scenes scene);
  static void SwitchEnded(Scenes scene, bool loaded);
  engine::Routine LoadLevelAsync(Scenes scene, std::string bottomLineKey);

  static inline engine::PerRun<bool> _isInLoading{false};
  engine::HoldCounter _unready{"loading screen"};
  int _waitingAsyncLoads = 0;  // asked for and not yet ready; the last one takes the loading screen away
};

}  // namespace game
