// Defines which tutorial each level has.
#include <algorithm>
#include <iterator>

#include "data/booster_catalogue.h"
#include "data/inventory_helper.h"
#include "data/keys.h"
#include "data/once_data_helper.h"
#include "levels/item_types.h"
#include "play/booster_tutorial.h"
#include "play/highlight_tutorial.h"
#include "play/scripted_tutorials.h"
#include "play/tutorial_manager.h"

namespace game {
namespace {

using Content = HighlightTutorial::Content;

// Describes a tutorial whose pieces are drawn above the dark overlay and can be tapped.
constexpr Content PiecesInFront(int level, std::string_view cells, engine::Vec2 position,
                                ItemType target = ItemType::None) {
  return {level, cells, position, cells, target};
}

constexpr const char* WholeBoard = "0-8:0-8";

const Content highlights[] = {
    PiecesInFront(6, "0-8:0,1,4,5", {4, 8}),
    {21, "0-7:0-2,4-6", {3.5f, 8.1f}},
    PiecesInFront(31, "1,3,5,7:0 0,8:1,3,5,7", {4, -1.95f}),
    PiecesInFront(41, "0,1,5,6:0-8", {3, -1.95f}),
    PiecesInFront(51, "0-8:0,2,4,6,8", {4, -1.95f}),
    {61, "0-8:0-3", {4, 5.9f}},
    {71, "0-6:0,6 0,6:1-5", {3, -1.95f}},
    PiecesInFront(81, "2,4,6:0,8 0,2,6:2 4:3,5 0,3,5,8:4 2,6,8:6", {4, -1.95f}),
    {101, "1,2,5,6:1,2,5,6", {3.5f, -1.95f}},
    PiecesInFront(121, "0,2,4,6,8:0,2,4,6,8", {4, -1.95f}),
    {141, "3-5:0-2,6-8 0-2,6-8:3-5", {4, -1.95f}},
    PiecesInFront(161, "1,5:1 3:4", {3.5f, 8.24f}),
    PiecesInFront(181, "2-6:2,4,6", {4, -1.95f}),
    {201, "1,2,5,6:1,2 3,4:5,6", {3.5f, -1.95f}},
    PiecesInFront(241, "4:0,2,6,8 1,7:1,7 2,6:3,5 0,4,8:4", {4, -1.95f}),
    {281, "0-8:0-4", {4, 7}},
    PiecesInFront(321, "1,3,5,7:0 0,8:1,3,5,7", {4, -1.95f}),
    PiecesInFront(351, "0-6:1-8", {3, 4.15f}, ItemType::Honey),
    {401, "0-8:0,2,4,6,8", {4, -1.95f}},
    {451, "0-5:0,2,4,6", {2.5f, -1.95f}},
    {501, "1,2,6,7:1,2,6,7", {4, -1.95f}},
    PiecesInFront(551, "0-8:0 0:1-8", {4.49f, 6.07f}),
    PiecesInFront(601, "1,2,5,6:1", {3.52f, 5.06f}),
    PiecesInFront(651, "1,3,5,7:1-7 3,5:8", {4, 4.15f}, ItemType::Soap),
    PiecesInFront(701, "0-7:2,5", {3.5f, 7.74f}),
    PiecesInFront(751, "1,3,5,7:1,3,5,7", {4, -1.95f}),
    {801, "0-8:5", {4, 7.94f}},
    PiecesInFront(851, "0,3,5,8:0-8", {4, -1.95f}),
    PiecesInFront(901, "2,4,6:2,4,6", {4, 0.02f}),
    {951, "0-3,5-8:0-3", {4, 6.41f}},
    {1001, "0-6:0,2,4", {3, 6.866f}},
    PiecesInFront(1101, "1-7:1", {4, 4.95f}),
    PiecesInFront(1201, "0-7:2,5", {3.5f, -1.95f}),
    {1301, "0-3,5-8:5", {4, 7.86f}, "0-3,5-8:2"},
    PiecesInFront(1401, "0,2,4,6,8:0,2,4,6,8", {4, -1.95f}),
    {1501, "0-7:0-7", {3.5f, -1.95f}},
    PiecesInFront(1601, "4:2,3,6 2,4,6:4,5", {4, 8.15f}, ItemType::Fireworks),
    PiecesInFront(1701, WholeBoard, {4, 3.99f}, ItemType::Vase),
};

constexpr TapTutorial::Step level1[] = {
    {"Tutorial_0001_1", "3:3,4", {3, 3}},   {"Tutorial_0001_1", "2:0,1 3:1", {2, 1}},
    {"Tutorial_0001_1", "0:4,5,6", {0, 4}}, {"Tutorial_0001_1", "0:1,2", {0, 1}},
    {"Tutorial_0001_1", "3,4:0", {3, 0}},   {"Tutorial_0001_1", "5,6:0", {5, 0}},
    {"Tutorial_0001_1", "5,6:3", {5, 3}},
};
constexpr TapTutorial::Step level2[] = {
    {"Tutorial_0002_1", "2:4,5 3:4,5,6", {3, 4}}, {"Tutorial_0002_2", {}},
    {"Tutorial_0002_1", "0:5-8 1:8", {0, 5}},     {"Tutorial_0002_3", {}},
    {"Tutorial_0002_1", "5:0,2 6:0-2", {5, 0}},   {"Tutorial_0002_3", {}},
};

const SpecialItemTutorial::Content level3{3, "3:4,5 4:4-6 5:4,5", {4}, {4, 6.55f}};
const SpecialItemTutorial::Content level4{4, "2-5:4,5 6:4", {4, 6.8f}, {4, 6}};

using Tutorial = std::unique_ptr<TutorialBase>;

// Returns the tutorial that guides the player through a level tap by tap; null for most levels.
Tutorial MakeScriptedTutorial(int level) {
  switch (level) {
    case 1:
      return std::make_unique<TapTutorial>(level1);
    case 2:
      return std::make_unique<TapTutorial>(level2);
    case 3:
      return std::make_unique<SpecialItemTutorial>(level3);
    case 4:
      return std::make_unique<SpecialItemTutorial>(level4);
    case 5:
      return std::make_unique<Tutorial5>();
    case 9:
      return std::make_unique<Tutorial9>();
    case 15:
      return std::make_unique<Tutorial15>();
    default:
      return nullptr;
  }
}

bool IsNotCompleted(StoredKey key) {
  return !TutorialManager::ForceShowTutorials && !OnceDataHelper::Instance()->IsCompleted(key);
}

// Returns the tutorial about a booster that has just been unlocked; null if the player doesn't need it.
Tutorial MakeBoosterTutorial(const BoosterKind& booster) {
  if (!IsNotCompleted(booster.TutorialKey)) return nullptr;
  if (booster.Type != InventoryItemType::Hammer) return std::make_unique<BoosterTutorial>(booster);
  // In its own tutorial, the hammer has to be used.
  const bool ownsHammer = InventoryHelper::Instance()->GetItemAmount(InventoryItemType::Hammer) > 0;
  return ownsHammer ? std::make_unique<Tutorial10>() : nullptr;
}

// Returns the tutorial about a new kind of piece; null if the level introduces none.
Tutorial MakeHighlightTutorial(int level) {
  const auto content = std::ranges::find(highlights, level, &Content::Level);
  if (content == std::end(highlights)) return nullptr;
  if (level == 6) return std::make_unique<Tutorial6>(*content);
  return std::make_unique<HighlightTutorial>(*content);
}

}  // namespace

std::unique_ptr<TutorialBase> TutorialManager::GetTutorialForLevel(int level) {
  if (Tutorial scripted = MakeScriptedTutorial(level)) return scripted;
  const auto booster = std::ranges::find(BoosterKinds(), level, &BoosterKind::UnlockLevel);
  const bool unlocksBooster = booster != BoosterKinds().end() && !booster->IsPiece();
  return unlocksBooster ? MakeBoosterTutorial(*booster) : MakeHighlightTutorial(level);
}

}  // namespace game
