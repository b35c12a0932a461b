// The splash screen, which is the first scene of the game.
#pragma once

#include "engine/component.h"

namespace game {

// Shows the splash screen, starts the analytics and advert services, requests the configuration and
// loads the start scene.
class InitialSceneController : public engine::Component {
 public:
  void OnCreated() override;
  void OnStart() override;

 private:
  static void LoadConfigWithWebClient();
};

}  // namespace game
