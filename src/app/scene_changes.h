// What goes along with a change of scenes: the player's map, banners, reports.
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
