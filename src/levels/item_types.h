// What kinds of pieces there are, and the other plain words that board, pieces and levels share.
#pragma once

#include <string_view>

#include "engine/enum_names.h"
#include "levels/match_type.h"

namespace game {

using engine::Index;

// The kinds of pieces. The numbers index the counts of a level. Everything known
// about a kind stands in the catalogue (levels/item_catalogue.h).
enum class ItemType {
  None,
  Seperator,  // the row of a level above which the pieces stand that fall in first
  ColoredBalloon,

  // Combos: what touching special items become when they are tapped.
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
  Bubble,  // covers a cell and is counted as a goal, but is no piece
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
  ColoredSoda,  // names a template; the piece itself says Soda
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

  // Known to levels, without a piece of their own.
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

// The colour of a kind of cube, None for any other kind; and the cube of a colour, None for no colour.
constexpr MatchType AsMatchType(ItemType type) {
  return IsCube(type) ? static_cast<MatchType>(Index(type) - Index(ItemType::SolidColor1)) : MatchType::None;
}
constexpr ItemType AsCube(MatchType color) {
  return IsColor(color) ? static_cast<ItemType>(Index(ItemType::SolidColor1) + Index(color)) : ItemType::None;
}

// The groups of pieces that a level draws from.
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

// What is about to explode a piece, for those that answer to some causes in their own way.
enum class ExplodeReason { None, Anvil, BoxingGlove, Hammer, Disco };
// Whether it was a tool of the player that strikes pieces.
constexpr bool IsBooster(ExplodeReason reason) {
  return reason == ExplodeReason::Anvil || reason == ExplodeReason::BoxingGlove ||
         reason == ExplodeReason::Hammer;
}

}  // namespace game
