// Moves the heads of exploding rockets across the board.
#pragma once

#include <vector>

#include "board/match_group.h"
#include "engine/routine.h"
#include "levels/direction.h"

namespace engine {
class Node;
}

namespace game {

class TessaryGrid;

// Moves rocket heads that take off together, each along its row or column until it is out of sight. The
// caller has to hit the cells that they fly over:
//   for (int step = 0; step <= flight.LastStep(); ++step) {
//     co_await flight.WaitForStep(step);
//     for (Cell* cell : flight.CellsAt(step)) …
class RocketFlight {
 public:
  static constexpr float ExplodeTime = 0.07f;  // seconds per cell
  static constexpr float Offset = 0.8f;  // distance from a head to the cell that it is hitting, in cells

  // Starts a flight, to which Launch adds the rocket heads. `secondsToFirstCell`: time until the heads reach
  // the cells next to those from which they start.
  RocketFlight(const TessaryGrid& grid, float secondsToFirstCell);
  // Starts a rocket head from the cell at column `x` and row `y`.
  void Launch(engine::Node& head, int x, int y, Direction direction);

  // Waits until the heads hit the cells that are `step` cells away from their start.
  engine::Wait WaitForStep(int step) const;
  // Returns the cells that the heads have reached at this step. Heads that have left the board are ignored.
  // Step 0 is the start.
  CellList CellsAt(int step) const;
  // Returns the step at which the last rocket head has left the board.
  int LastStep() const { return _lastStep; }

 private:
  struct Line {
    int X, Y;
    CellOffset Step;
  };
  Cell* CellOn(const Line& line, int step) const;

  const TessaryGrid* _grid;
  float _secondsToFirstCell;
  uint64_t _startFrame;
  std::vector<Line> _lines;
  int _lastStep = 0;
};

}  // namespace game
