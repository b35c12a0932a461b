// What a level gives besides its stars, each time that it is won, and the tutorial that explains it.
#include "board/level_outcome.h"
#include "data/inventory_helper.h"
#include "play/tutorial_manager.h"

namespace game {
namespace {

struct Gift {
  int Level;
  InventoryItemType Booster;
  int Count;
  engine::PerRun<bool>* Tutorial;
};
constexpr Gift gifts[] = {
    {6, InventoryItemType::Rocket, 3, &TutorialManager::ShouldDisplayPrelevelTutorial},
    {6, InventoryItemType::Bomb, 3, &TutorialManager::ShouldDisplayPrelevelTutorial},
    {6, InventoryItemType::DiscoBall, 3, &TutorialManager::ShouldDisplayPrelevelTutorial},
    {9, InventoryItemType::Hammer, 4, &TutorialManager::ShouldDisplayBoosterTutorial},
    {12, InventoryItemType::BoxingGlove, 4, &TutorialManager::ShouldDisplayBoosterTutorial},
    {16, InventoryItemType::Anvil, 4, &TutorialManager::ShouldDisplayBoosterTutorial},
    {19, InventoryItemType::Dice, 4, &TutorialManager::ShouldDisplayBoosterTutorial},
};

const LevelListener giving{LevelStep::GiveBoosters, [](const LevelOutcome& outcome) {
                             if (outcome.IsLeague()) return;
                             for (const Gift& gift : gifts) {
                               if (gift.Level != outcome.LevelNo) continue;
                               InventoryHelper::Instance()->AddItemAmount(gift.Booster, gift.Count, false);
                               *gift.Tutorial = true;
                             }
                           }};

}  // namespace
}  // namespace game
