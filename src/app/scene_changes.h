// Handles scene changes: chooses the map for the player's mode, shows or hides the advertising banner, and
// reports started levels to the statistics services.
#pragma once

#include "ui/scene_change_listener.h"

namespace game {

class SceneChanges : public SceneChangeListener {
 public:
  Scenes ResolveScene(Scenes scene) const override;
  int Level() const override;
  void OnSceneLeaving(Scenes from, Scenes to) override;
  void OnSceneEntered(Scenes from, Scenes to) override;
};

}  // namespace game
