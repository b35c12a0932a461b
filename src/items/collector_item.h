// A piece that takes in cubes of one colour: a blaster or a wall.
#pragma once

#include "items/item.h"

namespace game {

class CollectorItem : public Item {
 public:
  // A cube sets off towards it, and arrives.
  virtual void StartCollectingItem() = 0;
  virtual void OnItemCollectCompleted() = 0;
  // Whether it takes one more, those on their way counted.
  virtual bool IsAvailable() const = 0;

  // Given by the CollectorItemsController when it joins: 0, 1, 2 … in each level.
  int CollectorId = -1;
  game::MatchType MatchType = game::MatchType::None;
  // Among collectors of one kind and colour, the lowest order is filled first.
  int Order = 0;

  // Where the cubes fly to.
  engine::Link<engine::Node> CollectTarget;
};

}  // namespace game
