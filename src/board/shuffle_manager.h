// Mixes the cubes of a board.
#pragma once

#include "engine/component.h"
#include "engine/per_run.h"

namespace game {

class TessaryGrid;

// Afterwards at least two cubes of one colour touch. Special items, obstacles and covered cells stay.
class ShuffleManager : public engine::Component, public engine::SingleInstance<ShuffleManager> {
 public:
  // False when no two cubes of one colour, or no two cells for them, can be found: then nothing moves.
  static bool TryShuffle(TessaryGrid& grid);

 private:
  bool Shuffle(TessaryGrid& grid);
};

}  // namespace game
