#include "dialogs/booster_words.h"

#include <algorithm>
#include <iterator>

namespace game {
namespace {

constexpr BoosterWords boosters[] = {
    {InventoryItemType::Hammer, "Hammer", "HammerBuy", "HammerExp", "items/tool_hammer"},
    {InventoryItemType::Anvil, "Anvil", "AnvilBuy", "AnvilExp", "items/tool_anvil"},
    {InventoryItemType::BoxingGlove, "BoxingGlove", "BoxingGloveBuy", "BoxingGloveExp",
     "items/tool_boxing_glove"},
    {InventoryItemType::Dice, "Shuffle", "ShuffleBuy", "ShuffleExp", "items/tool_dice"},
    {InventoryItemType::PaintBrush, "PaintBrush", "PaintBrushExp", "PaintBrushExp", "items/tool_paint_brush"},
    {InventoryItemType::Rocket, "Rocket", "RocketBuy", "", "items/rocket_horizontal"},
    {InventoryItemType::Bomb, "Bomb", "BombBuy", "", "items/bomb"},
    {InventoryItemType::DiscoBall, "DiscoBall", "DiscoBallBuy", "", "items/disco_ball"},
};

}  // namespace

const BoosterWords* FindBoosterWords(InventoryItemType type) {
  const auto found = std::ranges::find(boosters, type, &BoosterWords::Type);
  return found == std::end(boosters) ? nullptr : &*found;
}

}  // namespace game
