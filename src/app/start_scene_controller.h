// The way from the splash picture to the first scene of the game.
#pragma once

#include "engine/component.h"
#include "engine/per_run.h"
#include "engine/routine.h"

namespace engine {
class Label;
}

namespace game {

// Brings up, in a fixed order, everything that the game needs from then on, behind the loading screen.
class StartSceneController : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnCreated() override;
  void OnPause(bool paused) override;

  // Whether the game was opened for the first time today, by the player's clock. Counts the days on which it
  // was opened ("ContinuousOpenGameDays").
  static bool IsFirstOpenGameToday();

  // For developers: the game begins where they try out levels.
  static inline engine::PerRun<bool> OpensLevelLoader{false};

  // Only for the message that this data belongs to another build.
  engine::Link<engine::Label> InfoText;

 private:
  static bool IsEnvironmentValid();
  void LoadNext();
  engine::Routine GameStarterRoutine();
};

}  // namespace game
