// Pictures that are used on many screens.
#pragma once

#include "engine/picture.h"

namespace game {

enum class ItemType;
enum class InventoryItemType : int;

struct SharedImageLibrary {
  // Return the picture of coins, boosters and lives, and the glow around it. Empty for types without a
  // picture.
  static engine::Picture GetSpriteByInventoryType(InventoryItemType type);
  static engine::Picture GetGlowSpriteByItemType(InventoryItemType type);

  // Return the picture of a goal, designed for the space of one cell, and its scale compared with other
  // goals. For a kind that can't be a goal, logs an error and returns an empty picture.
  static engine::Picture GetGoalSpriteByItemType(ItemType type);
  static float GoalImageScale(ItemType type);

  // `id`: rank, counted from 0. All ranks from the third on have the same medal.
  static engine::Picture GetMedalSprite(int id);
};

}  // namespace game
