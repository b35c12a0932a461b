// Scene after the splash screen: prepares the game, then opens the map or the first level.
#pragma once

#include "engine/component.h"
#include "engine/per_run.h"
#include "engine/routine.h"

namespace engine {
class Label;
}

namespace game {

// Initialises most of the game in a fixed order, then opens the map or the first level.
class StartSceneController : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnCreated() override;
  void OnPause(bool paused) override;

  // Whether the game was opened for the first time today, in the player's time zone. Also counts the days on
  // which the game has been opened (PreferenceKeys::OPEN_GAME_DAYS). They don't have to be consecutive.
  static bool IsFirstOpenGameToday();

  // For developers: the game starts with the scene for testing levels.
  static inline engine::PerRun<bool> OpensLevelLoader{false};

  // Label that shows an error if the player's data belongs to another build.
  engine::Link<engine::Label> InfoText;

 private:
  static bool IsEnvironmentValid();
  void LoadNext();
  engine::Routine GameStarterRoutine();
};

}  // namespace game
