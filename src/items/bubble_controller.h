// Counts the bubbles of a level and finds cells for new ones.
#pragma once

#include <cstdint>

#include "board/match_group.h"
#include "board/per_level.h"
#include "engine/signal.h"

namespace game {

class BubbleController : public PerLevel<BubbleController> {
 public:
  // Bubbles that were added to cells in this attempt, those on their way included.
  int BubbleCount = 0;

  // A cell by chance that can take a bubble, or none. Calls in one frame never give the same cell.
  Cell* GetRandomCell();
  // Whether a bubble can go there, and pop later: the cell exists, has and expects none, nothing lies over
  // it, and its piece can be inside one, or a piece can still come.
  static bool CanTakeBubble(const Cell& cell);

  // Rockets of fireworks that fly to any fish.
  int IncomingRockets = 0;
  // The last bubble that the level needs was made: whoever makes them goes to sleep.
  engine::Signal<> TrySleepGenerators;

 private:
  CellList _availableCellList;  // of this frame, in a random order
  uint64_t _latestFrame = 0;
};

}  // namespace game
