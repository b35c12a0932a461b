// Chooses what fireworks rockets fly to.
#pragma once

#include <vector>

#include "board/per_level.h"
#include "engine/object.h"
#include "items/item.h"

namespace game {

class FireworksController : public PerLevel<FireworksController> {
 public:
  // Pieces that want to come down: rockets prefer the cubes below them. They join when they are created.
  void RegisterToy(Item& item) { _toyList.emplace_back(item); }
  bool IsUnderToy(const Cell& cell) const;

  // A piece by chance among those that are worth most, or none. It counts one more rocket on its way.
  Item* GetRandomTargetItem();

 private:
  std::vector<engine::Ref<Item>> _toyList;
};

}  // namespace game
