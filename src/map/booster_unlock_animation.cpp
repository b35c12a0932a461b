#include "map/booster_unlock_animation.h"

#include "board/level_builder.h"
#include "data/booster_catalogue.h"
#include "data/level_helper.h"
#include "data/once_data_helper.h"
#include "dialogs/booster_unlocked_dialog.h"
#include "ui/dialog_manager.h"

namespace game {
namespace {

// Returns the booster that the last win has unlocked, or None. Each booster is returned only once.
InventoryItemType GetUnlockedBooster() {
  if (!LevelBuilder::LastLevel->MovedToNextLevel) return InventoryItemType::None;
  const int nextLevel = LevelHelper::Instance()->GetHighestLevelUserWon() + 1;
  for (const BoosterKind& booster : BoosterKinds()) {
    if (booster.UnlockLevel != nextLevel || booster.IsPiece()) continue;
    if (OnceDataHelper::Instance()->IsCompleted(booster.UnlockedKey)) break;
    OnceDataHelper::Instance()->CompleteKey(booster.UnlockedKey);
    return booster.Type;
  }
  return InventoryItemType::None;
}

}  // namespace

void BoosterUnlockAnimation::Process(bool status, bool shouldWaitForNextProcess, Completion onComplete) {
  const InventoryItemType booster = GetUnlockedBooster();
  if (booster == InventoryItemType::None) return onComplete(false);
  RunLater(_delay, [booster, onComplete] {
    if (auto* dialog = DialogManager::Instance()->ShowDialog<BoosterUnlockedDialog>(
            "BoosterUnlockedDialog", {.ShowAfterActiveIsClosed = true}))
      dialog->SetResourceItem(booster, EnableTaps(onComplete));
  });
}

}  // namespace game
