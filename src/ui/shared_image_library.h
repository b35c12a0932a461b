// Pictures that are used on many screens.
#pragma once

#include "engine/picture.h"

namespace game {

enum class ItemType;
enum class InventoryItemType : int;

struct SharedImageLibrary {
  // Return the picture of an inventory item (coins, a life or a booster) and the glow around it. Empty for
  // types without a picture.
  static engine::Picture GetSpriteByInventoryType(InventoryItemType type);
  static engine::Picture GetGlowSpriteByItemType(InventoryItemType type);

  // Return the picture of a goal, and the factor by which panels enlarge it. For a type that can't be a goal,
  // GetGoalSpriteByItemType logs an error and returns an empty picture.
  static engine::Picture GetGoalSpriteByItemType(ItemType type);
  static float GoalImageScale(ItemType type);

  // Returns the picture of the medal for a rank. `id`: rank, counted from 0. All ranks from the third on have
  // the same medal.
  static engine::Picture GetMedalSprite(int id);
};

}  // namespace game
