// Counts the bubbles of a level and finds cells for new ones.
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
  // Whether a bubble can be put into the cell. Cells that have a cover or a bubble, or that are reserved for
  // one, can't take it, nor can pieces that aren't allowed in bubbles. If the cell is empty, pieces must
  // still be able to fall in.
  static bool CanTakeBubble(const Cell& cell);

  // Number of fireworks rockets that are flying to a fish. All fish share this count.
  int IncomingRockets = 0;
  // Raised when the last bubble that the level needs has been thrown. The fish then go to sleep.
  engine::Signal<> TrySleepGenerators;

 private:
  CellList _availableCellList;  // cells not yet returned in this frame, shuffled
  uint64_t _latestFrame = 0;
};

}  // namespace game
