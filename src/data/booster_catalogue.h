// All that is known about a booster.
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

#include "data/inventory_item_type.h"
#include "data/offers.h"
#include "data/stored_key.h"
#include "engine/math.h"

namespace wire {
struct InventoryMetaData;
}

namespace game {

enum class ItemType;

// One row of the catalogue. Balances on the server, chests, cards, prizes, reports and all that shows or
// sells boosters follow from it.
struct BoosterKind {
  InventoryItemType Type;
  // Its balance in the messages of the game server.
  int32_t wire::InventoryMetaData::* Balance = nullptr;

  // Keys of texts: what it is called, also on narrow cards, why one would want it, and how it is used in a
  // level.
  const char *Name, *ShortName, *Offer, *Explanation = "";
  // Where one reads about it; on buttons and cards; and the glow behind that one.
  const char *Picture, *Icon = nullptr, *Glow = nullptr;

  // What some of it cost, unless the game server says otherwise, which calls that price so.
  Package Price;
  std::string_view PriceName;

  // It can be used from this level on. Whoever wins the one before gets the first ones, each time. What is
  // used in levels is explained there ("Tutorial_0020"), so no level fits that has another tutorial.
  int UnlockLevel = 0, Gift = 0;
  // Notes that its dialog on the map, and its tutorial in that level, were shown.
  StoredKey Unlocked, Explained;
  // Whether it is drawn for the first booster of a chest, or for the second one.
  enum class Draw { First, Second } Chests = Draw::Second;
  // For those that are chosen before a level: as which piece they come onto the board.
  ItemType Piece{};
  constexpr bool IsPiece() const { return Piece != ItemType{}; }

  // How it lies in the shop's bundles: its place among the others, from 1, which is another one when hours of
  // unlimited lives come first, and how its icon stands on its plate.
  struct {
    int Place = 0, PlaceWithLives = 0;
    engine::Vec3 Offset;
    float Scale = 0;
  } InBundles;

  // How reports call it.
  std::string ReportName() const;
};

// All that players are given, in the order in which reports list them.
std::span<const BoosterKind> BoosterKinds();
// The row of a booster, also of the paint brush, which nobody is given. None for what is no booster.
const BoosterKind* FindBooster(InventoryItemType type);
const BoosterKind* FindBoosterByPriceName(std::string_view name);

}  // namespace game
