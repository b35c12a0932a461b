// Ids of everything that can be in the cells and groups of a stored level.
#pragma once

#include <string_view>

#include "engine/enum_names.h"
#include "levels/item_types.h"

namespace game {

// Ids of the contents of cells and groups, as stored in levels. The catalogue (levels/item_catalogue.h) maps
// them to types of pieces.
enum class TiledEditorId {
  None = 0,  // there is no cell
  SolidColor1 = 1,
  SolidColor2 = 2,
  SolidColor3 = 3,
  SolidColor4 = 4,
  SolidColor5 = 5,
  SolidColor6 = 6,
  Empty = 9,       // a cell without a piece
  Seperator = 10,  // in the first column: the board begins below this row

  // Each of these ids stands for a random piece from that group. The piece is chosen when the board is built.
  Group1 = 21,
  Group2 = 22,
  Group3 = 23,
  Group4 = 24,
  Group5 = 25,
  Group6 = 26,
  Group7 = 27,
  Group8 = 28,
  Group9 = 29,
  Group10 = 30,
  Group11 = 31,

  Safe = 32,
  ChainItem = 34,
  VaseYellow = 35,
  VaseRed = 36,
  VaseBlue = 37,
  VaseGreen = 38,
  VasePurple = 39,
  VaseOrange = 40,
  Duck1 = 41,
  Duck2 = 42,
  Duck3 = 43,
  Duck4 = 44,
  Duck5 = 45,
  Frame = 46,
  GiftItem = 47,
  HanoiItem = 48,
  UfoItem = 51,
  BirdHouse = 54,
  PotionYellow = 55,
  PotionRed = 56,
  PotionBlue = 57,
  PotionGreen = 58,
  PotionPurple = 59,
  PotionOrange = 60,
  Bubble = 61,
  Pinata = 62,
  Balloon = 63,
  LightBulb = 64,
  Crate = 65,
  CrateLayer1 = 66,
  CrateLayer2 = 67,
  IvyItem = 68,
  CrateLayer3 = 68,  // shares its number with IvyItem, so it never appears on the board
  CanToss = 69,
  EasterEgg = 71,
  GiantPinata = 72,
  BalloonGenerator1 = 74,
  BalloonGenerator2 = 75,
  Soap = 76,
  MoleItem = 77,
  PenguinItem = 78,
  BarrelItem = 79,
  CoconutItem = 80,
  RocketHorizantal = 81,
  RocketVertical = 82,
  Bomb = 83,
  DiscoBallColor1 = 84,
  DiscoBallColor2 = 85,
  DiscoBallColor3 = 86,
  DiscoBallColor4 = 87,
  DiscoBallColor5 = 88,
  DiscoBallColor6 = 89,
  Oyster = 90,
  WaterMelon = 91,
  MetalCrate = 92,
  Fish1 = 93,
  Fish2 = 94,
  Honey = 95,
  DiamondOpen = 96,
  DiamondClose = 97,
  Billboard = 98,
  Stone = 99,
  FireworksItem = 100,
  MagicHat = 103,
  ColoredBallon1 = 104,
  ColoredBallon2 = 105,
  ColoredBallon3 = 106,
  ColoredBallon4 = 107,
  ColoredBallon5 = 108,
  ColoredBallon6 = 109,
  ColorCrateYellow0 = 110,
  ColorCrateYellow1 = 111,
  ColorCrateYellow2 = 112,
  ColorCrateRed0 = 113,
  ColorCrateRed1 = 114,
  ColorCrateRed2 = 115,
  Pot = 120,
  GiantDuck = 121,
  Jelly = 123,
  ColorCrateBlue0 = 124,
  ColorCrateBlue1 = 125,
  ColorCrateBlue2 = 126,
  ColorCrateGreen0 = 127,
  ColorCrateGreen1 = 128,
  ColorCrateGreen2 = 129,
  ColorCratePurple0 = 130,
  ColorCratePurple1 = 131,
  ColorCratePurple2 = 132,
  ColorCrateOrange0 = 133,
  ColorCrateOrange1 = 134,
  ColorCrateOrange2 = 135,
  Soda4 = 136,
  Soda5 = 138,
  Tomb = 140,
  BlasterYellowRight = 153,
  BlasterRedRight = 157,
  ColoredSodaYellow = 161,
  ColoredSodaRed = 163,
  ColoredSodaBlue = 165,
  ColoredSodaGreen = 167,
  ColoredSodaPurple = 169,
  BlasterYellowUp = 171,
  BlasterYellowDown = 172,
  BlasterYellowLeft = 173,
  BlasterRedUp = 175,
  BlasterRedDown = 176,
  BlasterRedLeft = 177,
  WasherItem = 179,
  BlasterBlueRight = 183,
  BlasterGreenRight = 187,
  BlasterPurpleRight = 191,
  Log = 193,
  LogRight = 194,
  BlasterOrangeRight = 195,
  LogLeft = 195,  // shares its number with BlasterOrangeRight, so it never appears on the board
  LogDown = 196,
  LogUp = 197,
  BlasterBlueUp = 201,
  BlasterBlueDown = 202,
  BlasterBlueLeft = 203,
  BlasterGreenUp = 205,
  BlasterGreenDown = 206,
  BlasterGreenLeft = 207,
  BlasterPurpleUp = 209,
  BlasterPurpleDown = 210,
  BlasterPurpleLeft = 211,
  BlasterOrangeUp = 213,
  BlasterOrangeDown = 214,
  BlasterOrangeLeft = 215,
  WallYellow = 221,
  WallRed = 222,
  WallBlue = 223,
  WallGreen = 224,
  WallPurple = 225,
  WallOrange = 226,
  TubeYellow = 281,
  TubeRed = 284,
  TubeBlue = 287,
  TubeGreen = 290,
  TubePurple = 293,
};

inline constexpr int TiledEditorIdCount = engine::Index(TiledEditorId::TubePurple) + 1;

engine::ValueNames EnumNames(TiledEditorId);
std::string_view Name(TiledEditorId id);

// Returns the group for an id, or None.
constexpr GroupId AsGroupId(TiledEditorId id) {
  if (id < TiledEditorId::Group1 || id > TiledEditorId::Group11) return GroupId::None;
  return static_cast<GroupId>(Index(GroupId::Group1) + Index(id) - Index(TiledEditorId::Group1));
}
// Returns the group for a name such as "group3", or None if the number isn't from 1 to 11. The five
// characters before the number don't matter.
GroupId AsGroupId(std::string_view groupName);

}  // namespace game
