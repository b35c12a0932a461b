// How rocket heads fly over the board.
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

// Heads that take off together, each along its row or column until it is out of sight. What they fly over is
// hit by whoever has sent them:
//   for (int step = 0; step <= flight.LastStep(); ++step) {
//     co_await flight.Over(step);
//     for (Cell* cell : flight.CellsAt(step)) …
class RocketFlight {
 public:
  static constexpr float ExplodeTime = 0.07f;  // seconds for each cell
  static constexpr float Offset = 0.8f;        // how far a head is behind its hits, in cells

  // Takes off now; the heads are over the cells next to their start after that many seconds.
  RocketFlight(const TessaryGrid& grid, float startDuration);
  // Sends a head from the cell at that place.
  void Launch(engine::Node& head, int x, int y, Direction direction);

  // When the heads are that many cells away from their start.
  engine::Wait Over(int step) const;
  // The cells that they are over then, once for each head; those where they start are step 0.
  CellList CellsAt(int step) const;
  // All heads have left the board.
  int LastStep() const { return _lastStep; }

 private:
  struct Line {
    int X, Y;
    CellStep Way;
  };
  Cell* CellOn(const Line& line, int step) const;

  const TessaryGrid* _grid;
  float _startDuration;
  uint64_t _start;  // in frames
  std::vector<Line> _lines;
  int _lastStep = 0;
};

}  // namespace game
