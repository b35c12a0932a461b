// Pictures that many screens show.
#pragma once

#include "engine/picture.h"

namespace game {

enum class ItemType;
enum class InventoryItemType : int;

struct SharedImageLibrary {
  // Coins, boosters and lives, and the glow around them; none for what has no picture.
  static engine::Picture GetSpriteByInventoryType(InventoryItemType type);
  static engine::Picture GetGlowSpriteByItemType(InventoryItemType type);

  // A goal of that kind, in the space of one cell, and how much larger it is shown than others. A kind that
  // is no goal has no picture, which is logged.
  static engine::Picture GetGoalSpriteByItemType(ItemType type);
  static float GoalImageScale(ItemType type);

  // Of a place in a list, counted from 0; from the third place on it is the same.
  static engine::Picture GetMedalSprite(int id);
};

}  // namespace game
