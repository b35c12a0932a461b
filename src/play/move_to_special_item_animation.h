// The flight of a piece into the cell where a special item or a combo comes into being.
#pragma once

#include "engine/hold.h"
#include "engine/tween.h"

namespace game {

class Cell;
class Item;

// Part of every cube and special item. Falls and taps wait from the start of the flight until the piece is
// removed.
class MoveToSpecialItemAnimation {
 public:
  static constexpr float MoveDuration = 0.3f;

  // Flies the piece there. On arrival it goes on to the blaster or wall that takes in its colour, else it is
  // removed.
  engine::Tween MoveTo(Item& master, Cell& target);
  // The piece is removed.
  void ResetMe();

 private:
  engine::Hold _mechanicAnimation, _fallBlocker;
};

}  // namespace game
