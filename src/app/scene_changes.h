// Steps that the game adds to each change of the scene: it chooses the map, shows banners and reports the
// change.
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
