// Flies a piece into the cell where a special item or a combo is created.
#pragma once

#include "engine/hold.h"
#include "engine/tween.h"

namespace game {

class Cell;
class Item;

// Merges a piece into a special item or a combo. Part of every cube and special item. Blocks falls and taps
// from the start of the flight until the piece is removed.
class MoveToSpecialItemAnimation {
 public:
  static constexpr float MoveDuration = 0.3f;

  // Flies the piece to `target`. From there, the piece flies on to the blaster or wall that collects its
  // colour. If there is none, the piece is removed.
  engine::Tween MoveTo(Item& master, Cell& target);
  // Called when the piece is removed. Unblocks falls and taps.
  void ResetMe();

 private:
  engine::Hold _mechanicAnimation, _fallBlocker;
};

}  // namespace game
