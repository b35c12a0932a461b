// Counts the bubbles in a level and finds cells for new ones.
#pragma once

#include <cstdint>

#include "board/match_group.h"
#include "board/per_level.h"
#include "engine/signal.h"

namespace game {

class BubbleController : public PerLevel<BubbleController> {
 public:
  // Number of bubbles added in this attempt, including those in flight.
  int BubbleCount = 0;

  // Returns a random cell that can take a bubble, or null. Never returns a cell twice in one frame.
  Cell* GetRandomCell();
  // Whether a bubble can be put into the cell. It can't if the cell is covered, has a bubble, is reserved for
  // one, or contains a piece that isn't allowed in bubbles. An empty cell can take a bubble if pieces can
  // still fall into it.
  static bool CanTakeBubble(const Cell& cell);

  // Number of fireworks rockets that are flying to a fish. All fish share this count.
  int IncomingRockets = 0;
  // Raised when the last bubble that the level needs has been thrown. The fish then go to sleep.
  engine::Signal<> TrySleepGenerators;

 private:
  void FindAvailableCells();

  CellList _availableCellList;  // cells not yet returned in this frame, shuffled
  uint64_t _latestFrame = 0;
};

}  // namespace game
