// Pictures that are used on many screens.
#pragma once

#include "engine/picture.h"

namespace game {

enum class ItemType;
enum class InventoryItemType : int;

struct SharedImageLibrary {
  // Returns the picture of an inventory item: coins, a life or a booster. Empty for types without a picture.
  static engine::Picture GetSpriteByInventoryType(InventoryItemType type);
  // Returns the picture of the glow around an inventory item. Empty for types without a glow.
  static engine::Picture GetGlowSpriteByItemType(InventoryItemType type);

  // Returns the picture of a goal. For a type that can't be a goal, logs an error and returns an empty
  // picture.
  static engine::Picture GetGoalSpriteByItemType(ItemType type);
  // Returns the factor by which panels enlarge the picture of a goal.
  static float GoalImageScale(ItemType type);

  // Returns the picture of the medal for a rank. `id`: rank minus 1. Third place and all lower ranks have the
  // same medal.
  static engine::Picture GetMedalSprite(int id);
};

}  // namespace game
