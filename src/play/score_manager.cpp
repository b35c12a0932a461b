#include "play/score_manager.h"

#include "board/level.h"
#include "engine/fields.h"
#include "play/tessary_top_panel.h"

namespace game {
namespace {
const engine::Register<ScoreManager> registered{"ScoreManager"};
}

void ScoreManager::Describe(engine::Fields& fields) { fields("CurrentTopPanel", CurrentTopPanel); }

void ScoreManager::SceneReloadedSetups(Level& level) {
  _currentLevel = level;
  _currentScore = 0;  // the top panel has already reset its bar
}

int ScoreManager::Score() { return Instance() ? Instance()->_currentScore : -1; }

void ScoreManager::RaiseScore(int score) {
  const Level* level = Instance() ? Instance()->_currentLevel.Get() : nullptr;
  const bool canScore =
      level && level->Phase() != LevelPhase::GivenUp && level->Phase() != LevelPhase::WinDialogShown;
  if (canScore && score != 0) RaiseSudden(score);
}

void ScoreManager::RaiseSudden(int score) {
  if (Instance()) Instance()->SetCurrentScore(Score() + score);
}

void ScoreManager::SetCurrentScore(int score) {
  _currentScore = score;
  if (CurrentTopPanel) CurrentTopPanel->UpdateScoreBar(score);
}

}  // namespace game
