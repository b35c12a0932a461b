#include "map/booster_unlock_animation.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "data/keys.h"
#include "data/level_helper.h"
#include "data/once_data_helper.h"
#include "dialogs/booster_unlocked_dialog.h"
#include "play/tutorial_manager.h"
#include "ui/dialog_manager.h"

namespace game {
namespace {

struct Unlocked {
  int NextLevel;
  InventoryItemType Booster;
  StoredKey Shown;
};
constexpr Unlocked boosters[] = {{10, InventoryItemType::Hammer, KeyHammerUnlocked},
                                 {13, InventoryItemType::BoxingGlove, KeyBoxingGloveUnlocked},
                                 {17, InventoryItemType::Anvil, KeyAnvilUnlocked},
                                 {20, InventoryItemType::Dice, KeyShuffle}};

// Each one once.
InventoryItemType GetUnlockedBooster() {
  if (!std::exchange(*TutorialManager::ShouldDisplayBoosterTutorial, false)) return InventoryItemType::None;
  const int nextLevel = LevelHelper::Instance()->GetHighestLevelUserWon() + 1;
  const auto found = std::ranges::find(boosters, nextLevel, &Unlocked::NextLevel);
  if (found == std::end(boosters) || OnceDataHelper::Instance()->IsCompleted(found->Shown))
    return InventoryItemType::None;
  OnceDataHelper::Instance()->CompleteKey(found->Shown);
  return found->Booster;
}

}  // namespace

void BoosterUnlockAnimation::Process(bool status, bool shouldWaitForNextProcess, Completion onComplete) {
  const InventoryItemType booster = GetUnlockedBooster();
  if (booster == InventoryItemType::None) return onComplete(false);
  Later(_delay, [booster, onComplete] {
    if (auto* dialog = DialogManager::Instance()->ShowDialog<BoosterUnlockedDialog>(
            "BoosterUnlockedDialog", {.ShowAfterActiveIsClosed = true}))
      dialog->SetResourceItem(booster, LetTap(onComplete));
  });
}

}  // namespace game
