// Types of goods that the player can own or win (coins, boosters, lives). Also defines the account flags,
// which are stored together with the balances.
#pragma once

#include "engine/enum_names.h"

namespace game {

// Types of goods that the player can own or win. Their numeric values are stored in the database and used in
// prizes from the server.
enum class InventoryItemType {
  None = 0,
  Coins = 1,
  Hammer = 2,
  Anvil = 3,
  BoxingGlove = 4,
  Rocket = 5,
  Bomb = 6,
  DiscoBall = 7,
  Extra5Moves = 8,
  Dice = 9,
  UserType = 10,  // account flags, see UserType
  Stars = 11,     // collected for the star chest
  Life = 12,
  UnlimitedLife = 13,  // seconds
  PiggyBank = 14,      // only in older versions
  PaintBrush = 50,
};

engine::ValueNames EnumNames(InventoryItemType);
std::string_view Name(InventoryItemType type);
// Whether only newer versions of the game know the type. Prizes from the server can have such a type.
inline bool IsFromNewerVersion(InventoryItemType type) {
  return engine::Index(type) > 0 && Name(type).empty();
}

// Account flags. They are combined into a bit mask, which is stored in the inventory as the amount of
// InventoryItemType::UserType.
enum class UserType {
  USER_TYPE_PAID = 1,          // bought something
  USER_TYPE_NAME_CHANGED = 2,  // has used up the only nickname change
  USER_TYPE_3 = 4,
  USER_TYPE_4 = 5,  // the server's value, although it combines 1 and 4
  USER_TYPE_5 = 16,
  USER_TYPE_6 = 32,
  USER_TYPE_7 = 64,
  USER_TYPE_ALL_TRUE = 127,
};

}  // namespace game
