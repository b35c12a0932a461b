#include "ui/shared_image_library.h"

#include <algorithm>
#include <string>

#include "data/booster_catalogue.h"
#include "levels/item_catalogue.h"
#include "shell/log_manager.h"

namespace game {
namespace {

// Returns an empty picture if `name` is null.
engine::Picture FindPicture(const char* name) { return name ? engine::Picture(name) : engine::Picture(); }

}  // namespace

engine::Picture SharedImageLibrary::GetSpriteByInventoryType(InventoryItemType type) {
  if (type == InventoryItemType::Coins) return engine::Picture("ui/coin");
  if (type == InventoryItemType::Life || type == InventoryItemType::UnlimitedLife)
    return engine::Picture("ui/heart");
  if (const BoosterKind* booster = FindBooster(type)) return FindPicture(booster->Icon);
  return FindPicture(IsFromNewerVersion(type) ? "ui/gift" : nullptr);
}

engine::Picture SharedImageLibrary::GetGlowSpriteByItemType(InventoryItemType type) {
  if (type == InventoryItemType::Coins) return engine::Picture("ui/coin_glow");
  if (type == InventoryItemType::Life) return engine::Picture("ui/heart_glow");
  const BoosterKind* booster = FindBooster(type);
  return FindPicture(booster ? booster->Glow : nullptr);
}

engine::Picture SharedImageLibrary::GetGoalSpriteByItemType(ItemType type) {
  const std::string_view name = GetItemInfo(type).GoalPicture;
  if (!name.empty()) return engine::Picture(name);
  LogManager::Error(LogTags::ImageLibrary, "GetSpriteByItemType > ItemType:{0} cannot be found!", type);
  return {};
}

float SharedImageLibrary::GoalImageScale(ItemType type) { return GetItemInfo(type).GoalImageScale; }

engine::Picture SharedImageLibrary::GetMedalSprite(int id) {
  return engine::Picture("ui/medal_" + std::to_string(std::clamp(id, 0, 2) + 1));
}

}  // namespace game
