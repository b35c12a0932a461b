#include "store/sales_data.h"

namespace game {
namespace {

constexpr struct {
  InventoryItemType Type;
  Package Sold;
} boosters[] = {
    {InventoryItemType::Hammer, {200, 3}},      {InventoryItemType::Anvil, {400, 3}},
    {InventoryItemType::BoxingGlove, {400, 3}}, {InventoryItemType::Rocket, {100, 3}},
    {InventoryItemType::Bomb, {150, 3}},        {InventoryItemType::DiscoBall, {200, 3}},
    {InventoryItemType::Extra5Moves, {100, 1}}, {InventoryItemType::Dice, {100, 3}},
    {InventoryItemType::PaintBrush, {10, 10}},
};
constexpr Package others{250, 3};

}  // namespace

Package SalesData::GetBoosterPackage(InventoryItemType type) {
  for (const auto& booster : boosters)
    if (booster.Type == type) return booster.Sold;
  return others;
}

}  // namespace game
