#include "data/booster_catalogue.h"

#include <algorithm>

#include "data/keys.h"
#include "levels/item_types.h"
#include "shell/string_extensions.h"
#include "wire/progress_messages.h"

namespace game {
namespace {

using Server = wire::InventoryMetaData;
using ChestSlot = BoosterKind::ChestSlot;

constexpr BoosterKind boosters[] = {
    {.Type = InventoryItemType::Rocket,
     .Balance = &Server::rocket,
     .Name = "Rocket",
     .ShortName = "Rocket",
     .Benefit = "RocketBuy",
     .Picture = "items/rocket_horizontal_large",
     .Icon = "items/rocket_horizontal",
     .Glow = "ui/rocket_glow",
     .Price = {100, 3},
     .PriceName = "Rocket",
     .UnlockLevel = 7,
     .GiftCount = 3,
     .Slot = ChestSlot::First,
     .Piece = ItemType::Rocket,
     .InBundles = {2, 1, {-0.63f, -0.025f, 0}, 0.31f}},
    {.Type = InventoryItemType::Bomb,
     .Balance = &Server::bomb,
     .Name = "Bomb",
     .ShortName = "Bomb",
     .Benefit = "BombBuy",
     .Picture = "items/bomb_large",
     .Icon = "items/bomb",
     .Glow = "ui/bomb_ui_glow",
     .Price = {150, 3},
     .PriceName = "Bomb",
     .UnlockLevel = 7,
     .GiftCount = 3,
     .Slot = ChestSlot::First,
     .Piece = ItemType::Bomb,
     .InBundles = {4, 3, {-0.58f, -0.003f, 0}, 0.33f}},
    {.Type = InventoryItemType::DiscoBall,
     .Balance = &Server::discoBall,
     .Name = "DiscoBall",
     .ShortName = "Disco",
     .Benefit = "DiscoBallBuy",
     .Picture = "items/disco_ball_large",
     .Icon = "items/disco_ball",
     .Glow = "ui/disco_ball_glow",
     .Price = {200, 3},
     .PriceName = "Discoball",
     .UnlockLevel = 7,
     .GiftCount = 3,
     .Slot = ChestSlot::First,
     .Piece = ItemType::DiscoBall,
     .InBundles = {1, 2, {-0.64f, 0.012f, 0}, 0.32f}},

    {.Type = InventoryItemType::Hammer,
     .Balance = &Server::hammer,
     .Name = "Hammer",
     .ShortName = "Hammer",
     .Benefit = "HammerBuy",
     .Explanation = "HammerExp",
     .Picture = "items/tool_hammer",
     .Icon = "items/booster_hammer",
     .Glow = "items/booster_hammer_glow",
     .Price = {200, 3},
     .PriceName = "Hammer",
     .UnlockLevel = 10,
     .GiftCount = 4,
     .UnlockedKey = KeyHammerUnlocked,
     .TutorialKey = KeyTutorial10,
     .InBundles = {6, 5, {-0.63f, -0.021f, 0}, 0.34f}},
    {.Type = InventoryItemType::BoxingGlove,
     .Balance = &Server::boxingGlove,
     .Name = "BoxingGlove",
     .ShortName = "BoxingShort",
     .Benefit = "BoxingGloveBuy",
     .Explanation = "BoxingGloveExp",
     .Picture = "items/tool_boxing_glove",
     .Icon = "items/booster_boxing_glove",
     .Glow = "items/booster_boxing_glove_glow",
     .Price = {400, 3},
     .PriceName = "BoxingGlove",
     .UnlockLevel = 13,
     .GiftCount = 4,
     .UnlockedKey = KeyBoxingGloveUnlocked,
     .TutorialKey = KeyTutorial13,
     .InBundles = {3, 4, {-0.63f, 0, 0}, 0.41f}},
    {.Type = InventoryItemType::Anvil,
     .Balance = &Server::anvil,
     .Name = "Anvil",
     .ShortName = "Anvil",
     .Benefit = "AnvilBuy",
     .Explanation = "AnvilExp",
     .Picture = "items/tool_anvil",
     .Icon = "items/booster_anvil",
     .Glow = "items/booster_anvil_glow",
     .Price = {400, 3},
     .PriceName = "Anvil",
     .UnlockLevel = 17,
     .GiftCount = 4,
     .UnlockedKey = KeyAnvilUnlocked,
     .TutorialKey = KeyTutorial17,
     .InBundles = {5, 6, {-0.56f, -0.022f, 0}, 0.31f}},
    {.Type = InventoryItemType::Dice,
     .Balance = &Server::shuffle,
     .Name = "Shuffle",
     .ShortName = "Shuffle",
     .Benefit = "ShuffleBuy",
     .Explanation = "ShuffleExp",
     .Picture = "items/tool_dice",
     .Icon = "items/booster_dice",
     .Glow = "items/booster_dice_glow",
     .Price = {100, 3},
     .PriceName = "Shuffle",
     .UnlockLevel = 20,
     .GiftCount = 4,
     .UnlockedKey = KeyShuffle,
     .TutorialKey = KeyTutorial20,
     .Slot = ChestSlot::First,
     .InBundles = {7, 7, {-0.6f, -0.01f, 0}, 0.3f}},

    // Never given to players. Must remain the last row, because `ownable` leaves out the last one.
    {.Type = InventoryItemType::PaintBrush,
     .Name = "PaintBrush",
     .ShortName = "PaintBrush",
     .Benefit = "PaintBrushExp",
     .Explanation = "PaintBrushExp",
     .Picture = "items/tool_paint_brush",
     .Price = {10, 10},
     .PriceName = "PaintBrush"},
};
constexpr std::span ownable = std::span(boosters).first(std::size(boosters) - 1);

// Returns whether all boosters that players can own meet a condition. The checks below reject incomplete rows
// at compile time.
constexpr bool All(bool (*condition)(const BoosterKind&)) { return std::ranges::all_of(ownable, condition); }
static_assert(All([](auto& row) { return row.Balance != nullptr; }), "a booster lacks its balance");
static_assert(All([](auto& row) { return row.Name && row.ShortName && row.Benefit; }),
              "a booster lacks a text");
static_assert(All([](auto& row) { return row.Picture && row.Icon && row.Glow; }),
              "a booster lacks a picture");
static_assert(All([](auto& row) {
                return row.Price.CostInCoins > 0 && row.Price.Count > 0 && !row.PriceName.empty();
              }),
              "a booster lacks its price");
static_assert(All([](auto& row) { return row.UnlockLevel > 0 && row.GiftCount > 0; }),
              "a booster is never unlocked");
static_assert(All([](auto& row) {
                return row.IsPiece() || (row.UnlockedKey.size() && row.TutorialKey.size());
              }),
              "a booster lacks a key");

}  // namespace

std::string BoosterKind::ReportName() const {
  std::string name(game::Name(Type));
  std::ranges::transform(name, name.begin(), [](char letter) { return char(std::tolower(letter)); });
  return name;
}

std::span<const BoosterKind> BoosterKinds() { return ownable; }

const BoosterKind* FindBooster(InventoryItemType type) {
  const auto* found = std::ranges::find(boosters, type, &BoosterKind::Type);
  return found == std::end(boosters) ? nullptr : found;
}

const BoosterKind* FindBoosterByPriceName(std::string_view name) {
  const auto* found = std::ranges::find(boosters, name, &BoosterKind::PriceName);
  return found == std::end(boosters) ? nullptr : found;
}

}  // namespace game
