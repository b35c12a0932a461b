// The first thing that the player sees.
#pragma once

#include "engine/component.h"
#include "engine/renderer.h"
#include "engine/routine.h"

namespace game {

// Shows the splash picture, asks for the configuration and goes on to the start scene.
class InitialSceneController : public engine::Component {
 public:
  void OnCreated() override;
  void OnStart() override;

  // At what size the game is drawn on a display of that size: wide ones are drawn smaller and stretched.
  static engine::PixelSize DrawnSize(engine::PixelSize display);

 private:
  engine::Routine GoOn();
  static void LoadConfig();
};

}  // namespace game
