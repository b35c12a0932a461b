#include "ui/shared_image_library.h"

#include <algorithm>
#include <iterator>
#include <string>

#include "levels/item_catalogue.h"
#include "shell/log_manager.h"

namespace game {
namespace {

struct Images {
  InventoryItemType Type;
  const char *Icon, *Glow;
};
constexpr Images inventory[] = {
    {InventoryItemType::Coins, "ui/coin", "ui/coin_glow"},
    {InventoryItemType::Hammer, "items/booster_hammer", "items/booster_hammer_glow"},
    {InventoryItemType::Anvil, "items/booster_anvil", "items/booster_anvil_glow"},
    {InventoryItemType::BoxingGlove, "items/booster_boxing_glove", "items/booster_boxing_glove_glow"},
    {InventoryItemType::Rocket, "items/rocket_horizontal", "ui/rocket_glow"},
    {InventoryItemType::Bomb, "items/bomb", "ui/bomb_ui_glow"},
    {InventoryItemType::DiscoBall, "items/disco_ball", "ui/disco_ball_glow"},
    {InventoryItemType::Dice, "items/booster_dice", "items/booster_dice_glow"},
    {InventoryItemType::Life, "ui/heart", "ui/heart_glow"},
    {InventoryItemType::UnlimitedLife, "ui/heart", nullptr},
};

engine::Picture Find(InventoryItemType type, const char* Images::* kind) {
  const Images* found = std::ranges::find(inventory, type, &Images::Type);
  const char* name = found == std::end(inventory) ? nullptr : found->*kind;
  return name ? engine::Picture(name) : engine::Picture();
}

}  // namespace

engine::Picture SharedImageLibrary::GetSpriteByInventoryType(InventoryItemType type) {
  return Find(type, &Images::Icon);
}

engine::Picture SharedImageLibrary::GetGlowSpriteByItemType(InventoryItemType type) {
  return Find(type, &Images::Glow);
}

engine::Picture SharedImageLibrary::GetGoalSpriteByItemType(ItemType type) {
  const std::string_view name = KindOf(type).GoalPicture;
  if (!name.empty()) return engine::Picture(name);
  LogManager::Error(LogTags::ImageLibrary, "GetSpriteByItemType > ItemType:{0} cannot be found!", type);
  return {};
}

float SharedImageLibrary::GoalImageScale(ItemType type) { return KindOf(type).GoalImageScale; }

engine::Picture SharedImageLibrary::GetMedalSprite(int id) {
  return engine::Picture("ui/medal_" + std::to_string(std::clamp(id, 0, 2) + 1));
}

}  // namespace game
