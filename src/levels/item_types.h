// The types of pieces, and other enumerations that the board, the pieces and the levels share.
#pragma once

#include <string_view>

#include "engine/enum_names.h"
#include "levels/match_type.h"

namespace game {

using engine::Index;

// The types of pieces. They are also the indices of Level::ItemCounts. The catalogue
// (levels/item_catalogue.h) contains the properties of each type.
enum class ItemType {
  None,
  Seperator,  // row between the board and the pieces that wait above it
  ColoredBalloon,

  // Combos. They are created when the player taps one of several adjacent special items.
  RocketAndBomb,
  DiscoBallAndBomb,
  DiscoBallAndRocket,
  DoubleDiscoBall,
  DoubleBomb,
  DoubleRocket,

  // Special items.
  Bomb,
  Rocket,
  DiscoBall,

  // Cubes, in the order of MatchType.
  SolidColor1,
  SolidColor2,
  SolidColor3,
  SolidColor4,
  SolidColor5,
  SolidColor6,

  Duck,
  Balloon,
  Pinata,
  LightBulb,
  Crate,
  ColoredCrate,
  Bubble,  // surrounds a cell and can be a goal, but isn't a piece
  GiantDuck,
  EasterEgg,
  MagicHat,
  Carrot,  // comes out of magic hats
  Jelly,
  CanToss,
  Cage,
  GiantPinata,
  Oyster,
  Soda,
  WaterMelon,
  MetalCrate,
  Fish,
  BalloonGenerator,
  Honey,
  Diamond,
  Billboard,
  ColoredSoda,  // only selects a template; the type of the piece is Soda
  Blaster,
  Soap,
  Mole,
  Penguin,
  BirdHouse,
  Bird,  // comes out of bird houses
  Potion,
  Barrel,
  Wall,
  Stone,
  Ufo,
  Hanoi,
  Gift,
  Coconut,
  Ivy,
  Fireworks,
  Vase,

  // Level files can mention these types, but the game can't create such pieces.
  Chain,
  Washer,
  Tube,
  Log,
  LogFake,
  Pot,
  Safe,
  Gold,
  Tomb,
};

inline constexpr int ItemTypeCount = Index(ItemType::Tomb) + 1;

engine::ValueNames EnumNames(ItemType);
std::string_view Name(ItemType type);

constexpr bool IsCube(ItemType type) {
  return type >= ItemType::SolidColor1 && type <= ItemType::SolidColor6;
}

// Convert the type of a cube to its colour and back. Return None for all other values.
constexpr MatchType AsMatchType(ItemType type) {
  return IsCube(type) ? static_cast<MatchType>(Index(type) - Index(ItemType::SolidColor1)) : MatchType::None;
}
constexpr ItemType AsCube(MatchType color) {
  return IsColor(color) ? static_cast<ItemType>(Index(ItemType::SolidColor1) + Index(color)) : ItemType::None;
}

// Ids of the groups from which a level chooses pieces at random.
enum class GroupId {
  None,
  All,
  Group1,
  Group2,
  Group3,
  Group4,
  Group5,
  Group6,
  Group7,
  Group8,
  Group9,
  Group10,
  Group11,
};

// Cause of an explosion, for pieces that react to some causes differently.
enum class ExplodeReason { None, Anvil, BoxingGlove, Hammer, Disco };
// Whether the cause is a booster that the player has used on the board.
constexpr bool IsBooster(ExplodeReason reason) {
  return reason != ExplodeReason::None && reason != ExplodeReason::Disco;
}

}  // namespace game
