// The first thing that the player sees.
#pragma once

#include "engine/component.h"

namespace game {

// Shows the splash picture, asks for the configuration and goes on to the start scene.
class InitialSceneController : public engine::Component {
 public:
  void OnCreated() override;
  void OnStart() override;

 private:
  static void LoadConfigWithWebClient();
};

}  // namespace game
