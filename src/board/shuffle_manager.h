// Shuffles the cubes of a board.
#pragma once

#include "engine/component.h"
#include "engine/per_run.h"

namespace game {

class TessaryGrid;

// Shuffles the cubes so that at least two of the same colour touch. Special items, obstacles and covered
// cells stay in place.
class ShuffleManager : public engine::Component, public engine::SingleInstance<ShuffleManager> {
 public:
  // Returns false and moves nothing if no two cubes have the same colour, or if there are no two touching
  // cells to put them in.
  static bool TryShuffle(TessaryGrid& grid);

 private:
  bool Shuffle(TessaryGrid& grid);
};

}  // namespace game
