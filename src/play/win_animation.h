// What becomes of the moves that are left when a level is won.
#pragma once

#include <vector>

#include "engine/component.h"
#include "engine/routine.h"
#include "shell/constants.h"

namespace game {

class Cell;
class Item;
class Level;
class ParticlePlayer;
class TessaryTopPanel;

// Each one becomes a rocket on the board, as far as there is room, or points; then all special items explode,
// row by row. Sits on the level's node, and ends with it.
class WinAnimation : public engine::Component {
 public:
  // For each rocket, and each move that finds no room.
  static constexpr int RocketScore = Constants::ScoreRemainingMovesLeft;

  void Prepare(TessaryTopPanel& topPanel, Level& level);
  // Calls Level::ContinueWinAfterMovesLeft when it is over.
  void StartMovesLeft();
  // Ends it at once and pays the moves that have not scored.
  void SkipAnimations();

 private:
  std::vector<Cell*> FindCellsForRockets() const;
  engine::Routine SpendMoves();
  engine::Routine ThrowRockets();
  engine::Routine ThrowRocket(engine::Ref<Cell> target, float delay);
  engine::Routine PlaceRocket(engine::Ref<Cell> target);
  engine::Routine ExplodeSpecialItems();

  engine::Ref<TessaryTopPanel> _currentTopPanel;
  engine::Ref<Level> _currentLevel;
  std::vector<engine::Ref<ParticlePlayer>> _rays;  // that fly
  int _paidMoves = 0;
  int _completeCount = 0;
};

}  // namespace game
