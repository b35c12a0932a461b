// What the rest of the game has to say when the scene changes.
#pragma once

#include "engine/per_run.h"
#include "ui/scenes.h"

namespace game {

// Each run of the game has one (app/scene_changes.h). Without it, scenes change all the same.
class SceneChangeListener : public engine::SingleInstance<SceneChangeListener> {
 public:
  virtual ~SceneChangeListener() = default;

  // The scene that is meant for this player.
  virtual Scenes Choose(Scenes wanted) const { return wanted; }
  // The hints on the loading screen are about what the player meets there.
  virtual int Level() const { return 0; }
  static int CurrentLevel() { return Instance() ? Instance()->Level() : 0; }
  // The old scene is still there.
  virtual void Leaving(Scenes from, Scenes to) {}
  // The player had to wait for the new scene, and now it is ready.
  virtual void Entered(Scenes from, Scenes to) {}
};

}  // namespace game
