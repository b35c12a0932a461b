// Jelly, as those see it who let it grow.
#pragma once

#include "items/item.h"

namespace game {

class Cell;

// Joins the level's jelly manager when it is created, and leaves it before it is removed.
class JellyItem : public Item {
 public:
  // Grows into the cell, which takes a new jelly.
  virtual void PlayJellySpread(Cell& target) = 0;
};

}  // namespace game
