// Turns the remaining moves into rockets and points when a level has been won.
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

// Animation after a win. Each remaining move becomes a rocket on the board, then all special items explode,
// row by row. If there isn't room for all rockets, the other moves are converted to points at the end.
// Attached to the level's node, and destroyed with it.
class WinAnimation : public engine::Component {
 public:
  // Points for each remaining move, whether it becomes a rocket or not.
  static constexpr int RocketScore = Constants::ScoreRemainingMovesLeft;

  void Prepare(TessaryTopPanel& topPanel, Level& level);
  // Plays the animation to its end.
  engine::Routine StartMovesLeft();
  // Called after StartMovesLeft has been stopped. Removes the rockets in flight, and adds the points for the
  // moves that haven't scored yet.
  void SkipAnimations();

 private:
  std::vector<Cell*> FindCellsForRockets() const;
  engine::Routine ThrowRockets();
  engine::Routine ThrowRocket(engine::Ref<Cell> target, float delay);
  engine::Routine PlaceRocket(engine::Ref<Cell> target);
  engine::Routine ExplodeSpecialItems();

  engine::Ref<TessaryTopPanel> _currentTopPanel;
  engine::Ref<Level> _currentLevel;
  std::vector<engine::Ref<ParticlePlayer>> _rays;  // flying to the board
  int _scoredMoves = 0;
  int _landedRockets = 0;
};

}  // namespace game
