// All boosters, with their names, pictures, prices and unlock levels.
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

// One row of the catalogue: a type of booster. Chests, shops, analytics events and the server's messages all
// take their data from it.
struct BoosterKind {
  InventoryItemType Type;
  // The field that holds the balance in the game server's messages.
  int32_t wire::InventoryMetaData::* Balance = nullptr;

  // Text keys: the name, a short name for narrow cards, the booster's benefit (for dialogs that sell or
  // present it), and instructions for using it in a level.
  const char *Name, *ShortName, *Benefit, *Explanation = "";
  // Pictures: a large one for dialogs, an icon for buttons and cards, and the glow behind the icon.
  const char *Picture, *Icon = nullptr, *Glow = nullptr;

  // Default price of a package. The game server can override it under the name `PriceName`.
  Package Price;
  std::string_view PriceName;

  // `UnlockLevel`: first level in which the booster can be used. `GiftCount`: number of boosters that the
  // player gets for winning the previous level. If the booster is used during levels, a tutorial explains it
  // in its unlock level. That level can't have any other tutorial.
  int UnlockLevel = 0, GiftCount = 0;
  // Keys that record what the player has seen: `UnlockedKey` for the dialog on the map that presents the
  // booster, `TutorialKey` for the tutorial in the unlock level.
  StoredKey UnlockedKey, TutorialKey;
  // Chests usually contain two types of boosters. This value says whether the booster can be the first or the
  // second one.
  enum class ChestSlot { First, Second } Slot = ChestSlot::Second;
  // For boosters chosen before a level: the piece that is placed on the board.
  ItemType Piece{};
  constexpr bool IsPiece() const { return Piece != ItemType{}; }

  // The booster's layout in the shop's bundles. `Order`: position among the boosters, starting at 1.
  // `OrderWithLives`: the same for bundles with unlimited lives. `Offset`, `Scale`: of the icon.
  struct {
    int Order = 0, OrderWithLives = 0;
    engine::Vec3 Offset;
    float Scale = 0;
  } InBundles;

  // Returns the name of `Type` in lower case ("discoball"), as used in analytics events.
  std::string ReportName() const;
};

// Returns all boosters that players can own, in the order used in analytics events.
std::span<const BoosterKind> BoosterKinds();
// Return a booster's row of the catalogue, or null if there is none. Unlike BoosterKinds, these functions
// also find the paint brush, which players can't own.
const BoosterKind* FindBooster(InventoryItemType type);
const BoosterKind* FindBoosterByPriceName(std::string_view name);

}  // namespace game
