// Chooses the targets of fireworks rockets.
#pragma once

#include <vector>

#include "board/per_level.h"
#include "engine/object.h"
#include "items/item.h"

namespace game {

class FireworksController : public PerLevel<FireworksController> {
 public:
  // Registers a piece that has to reach the bottom of the board, such as a duck. Fireworks rockets prefer the
  // cubes below such pieces.
  void RegisterToy(Item& item) { _toyList.emplace_back(item); }
  bool IsUnderToy(const Cell& cell) const;

  // Returns a random piece among those with the highest priority, or null. Also increments the number of
  // rockets that are flying to this piece.
  Item* GetRandomTargetItem();

 private:
  std::vector<engine::Ref<Item>> _toyList;
};

}  // namespace game
