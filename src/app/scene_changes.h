// Steps that the game adds to each change of the scene: it chooses the map, shows banners and reports the
// change.
#pragma once

#include "ui/scene_change_listener.h"

namespace game {

class SceneChanges : public SceneChangeListener {
 public:
  Scenes Choose(Scenes wanted) const override;
  int Level() const override;
  void Leaving(Scenes from, Scenes to) override;
  void Entered(Scenes from, Scenes to) override;
};

}  // namespace game
