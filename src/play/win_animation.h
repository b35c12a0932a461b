// What becomes of the moves that are left when a level is won.
#pragma once

#include "engine/component.h"
#include "engine/routine.h"
#include "engine/tween.h"

namespace game {

class Level;
class TessaryTopPanel;

// Each one becomes a rocket on the board, as far as there is room, or points; then all special items explode,
// row by row. Sits on the top panel's node.
class WinAnimation : public engine::Component {
 public:
  void Prepare(TessaryTopPanel& topPanel, Level& level);
  // Calls Level::ContinueWinAfterMovesLeft when it is over.
  void StartMovesLeft();
  // Ends it at once and pays the moves whose rockets have not scored.
  void SkipAnimations();

 private:
  engine::Routine WaitAndExplode(int rockets);
  engine::Ref<TessaryTopPanel> _currentTopPanel;
  engine::Ref<Level> _currentLevel;
  engine::Tween _remainingMovesSequence;
  engine::RoutineHandle _explodeCoroutine;
  int _givenRocketScoreCount = 0;
  int _completeCount = 0;
};

}  // namespace game
