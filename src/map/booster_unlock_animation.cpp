#include "map/booster_unlock_animation.h"

#include "board/level_builder.h"
#include "data/booster_catalogue.h"
#include "data/level_helper.h"
#include "data/once_data_helper.h"
#include "dialogs/booster_unlocked_dialog.h"
#include "ui/dialog_manager.h"

namespace game {
namespace {

// Returns the booster that can be used during levels from this level on, or null.
const BoosterKind* FindBoosterUnlockedAt(int level) {
  for (const BoosterKind& booster : BoosterKinds())
    if (booster.UnlockLevel == level && !booster.IsPiece()) return &booster;
  return nullptr;
}

// Returns the booster that the last win has unlocked, or None. Also records that the player has seen it, so
// each booster is returned only once.
InventoryItemType GetUnlockedBooster() {
  if (!LevelBuilder::LastLevel->MovedToNextLevel) return InventoryItemType::None;
  const int nextLevel = LevelHelper::Instance()->GetHighestLevelUserWon() + 1;
  const BoosterKind* booster = FindBoosterUnlockedAt(nextLevel);
  if (!booster || OnceDataHelper::Instance()->IsCompleted(booster->UnlockedKey))
    return InventoryItemType::None;
  OnceDataHelper::Instance()->CompleteKey(booster->UnlockedKey);
  return booster->Type;
}

}  // namespace

void BoosterUnlockAnimation::Process(bool, bool, Completion onComplete) {
  const InventoryItemType booster = GetUnlockedBooster();
  if (booster == InventoryItemType::None) return onComplete(false);
  RunLater(_delay, [booster, onComplete] {
    auto* dialog = DialogManager::Instance()->ShowDialog<BoosterUnlockedDialog>(
        "BoosterUnlockedDialog", {.ShowAfterActiveIsClosed = true});
    // If the dialog can't open, `onComplete` is destroyed, which also ends this step (see Completion).
    if (dialog) dialog->SetResourceItem(booster, EnableTaps(onComplete));
  });
}

}  // namespace game
