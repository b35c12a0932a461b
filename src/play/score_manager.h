// The score of the level being played.
#pragma once

#include "engine/component.h"
#include "engine/per_run.h"

namespace game {

class Level;
class TessaryTopPanel;

// One for each gameplay scene. Every change moves the score bar of the top panel.
class ScoreManager : public engine::Component, public engine::SingleInstance<ScoreManager> {
 public:
  void Describe(engine::Fields& fields) override;

  // A new attempt: the score is 0.
  void SceneReloadedSetups(Level& level);

  // The score, or -1 when there is none.
  static int Score();
  // An explosion has earned points. Nothing is earned in a level that the player gave up, nor once the win is
  // told.
  static void RaiseScore(int score);
  // The same whatever became of the level: for moves that are paid at its end.
  static void RaiseSudden(int score);

  engine::Link<TessaryTopPanel> CurrentTopPanel;

 private:
  void SetCurrentScore(int score);
  engine::Ref<Level> _currentLevel;
  int _currentScore = 0;
};

}  // namespace game
