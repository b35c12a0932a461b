// Interface through which higher layers react to scene changes.
#pragma once

#include "engine/per_run.h"
#include "ui/scenes.h"

namespace game {

// Reacts to scene changes, and chooses the map scene for the current game mode. Each run of the game has one
// listener, implemented in app/scene_changes.h. Tests can change scenes without one.
class SceneChangeListener : public engine::SingleInstance<SceneChangeListener> {
 public:
  virtual ~SceneChangeListener() = default;

  // Returns the scene to load when `scene` is requested. In cash mode, the map is a different scene.
  virtual Scenes ResolveScene(Scenes scene) const { return scene; }
  // Returns the level that the player is about to play, or has just played. The hints on the loading screen
  // depend on it.
  virtual int Level() const { return 0; }
  static int CurrentLevel() { return Instance() ? Instance()->Level() : 0; }
  // Called while the old scene still exists.
  virtual void OnSceneLeaving(Scenes from, Scenes to) {}
  // Called when the new scene is ready. Only called for scenes that keep the loading screen up until then
  // (see TessarySceneManager::HoldLoadingScreen).
  virtual void OnSceneEntered(Scenes from, Scenes to) {}
};

}  // namespace game
