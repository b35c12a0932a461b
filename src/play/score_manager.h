// The score of the level being played.
#pragma once

#include "engine/component.h"
#include "engine/per_run.h"

namespace game {

class Level;
class TessaryTopPanel;

// Counts the score. Every change moves the score bar of the top panel. One instance per gameplay scene.
class ScoreManager : public engine::Component, public engine::SingleInstance<ScoreManager> {
 public:
  void Describe(engine::Fields& fields) override;

  // Called when a new attempt starts. Resets the score to 0.
  void SceneReloadedSetups(Level& level);

  // Returns the score, or -1 outside the gameplay scene.
  static int Score();
  // Adds points. Does nothing if the player has quit the level or the win dialog has opened.
  static void RaiseScore(int score);
  // Adds points even if the player has quit the level or the win dialog has opened. Used for the moves that
  // remain after a win.
  static void RaiseSudden(int score);

  engine::Link<TessaryTopPanel> CurrentTopPanel;

 private:
  void SetCurrentScore(int score);
  engine::Ref<Level> _currentLevel;
  int _currentScore = 0;
};

}  // namespace game
