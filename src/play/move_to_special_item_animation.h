// Flies a piece into the cell where a special item or a combo is created.
#pragma once

#include "engine/hold.h"
#include "engine/tween.h"

namespace game {

class Cell;
class Item;

// Flies a piece into another cell, where it merges into a special item or a combo. Each cube and each special
// item has its own instance. From the start of the flight until the piece is removed, taps are blocked and
// nothing can fall.
class MoveToSpecialItemAnimation {
 public:
  static constexpr float MoveDuration = 0.3f;

  // Flies the piece to `target`. From there, the piece flies on to the blaster or wall that collects its
  // colour. If there is none, the piece is removed.
  engine::Tween MoveTo(Item& item, Cell& target);
  // Called when the piece is removed. Unblocks falls and taps.
  void ResetMe();

 private:
  engine::Hold _tapBlocker, _fallBlocker;
};

}  // namespace game
