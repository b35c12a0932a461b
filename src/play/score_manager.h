// The score of the level being played.
#pragma once

#include "engine/component.h"
#include "engine/per_run.h"

namespace game {

class Level;
class TessaryTopPanel;

// One instance per gameplay scene. Every change moves the score bar of the top panel.
class ScoreManager : public engine::Component, public engine::SingleInstance<ScoreManager> {
 public:
  void Describe(engine::Fields& fields) override;

  // Called when a new attempt starts. Resets the score to 0.
  void SceneReloadedSetups(Level& level);

  // Returns the score, or -1 outside the gameplay scene.
  static int Score();
  // Adds the points of an explosion. Does nothing if the player has quit the level or the win dialog has
  // opened.
  static void RaiseScore(int score);
  // Adds points in any phase of the level, for moves that are paid out at its end.
  static void RaiseSudden(int score);

  engine::Link<TessaryTopPanel> CurrentTopPanel;

 private:
  void SetCurrentScore(int score);
  engine::Ref<Level> _currentLevel;
  int _currentScore = 0;
};

}  // namespace game
