// The part of Level that counts the goals and detects the win.
#include <algorithm>

#include "board/fall_manager.h"
#include "board/jelly_manager.h"
#include "board/level.h"
#include "levels/item_types.h"
#include "play/tessary_top_panel.h"

namespace game {
namespace {

// Called when the last soap is gone. No more bubbles can appear, so the bubble goal is complete if all
// bubbles have popped.
void CompleteBubbleGoal(const Level& level) {
  for (size_t i = 0; i < level.Goals.size(); ++i)
    if (level.Goals[i].Type == ItemType::Bubble && level.Goals[i].Count == 0)
      level.CurrentTopPanel->UpdateGoalCount(int(i), 0);
}

}  // namespace

const Goal* Level::GetGoalFromItemType(ItemType type) const {
  const auto found =
      std::find_if(Goals.begin(), Goals.end(), [&](const Goal& goal) { return goal.Type == type; });
  return found == Goals.end() ? nullptr : &*found;
}

bool Level::CanBeCollected(ItemType itemType) const {
  return _phase != LevelPhase::GivenUp && std::any_of(Goals.begin(), Goals.end(), [&](const Goal& goal) {
           return goal.Type == itemType && goal.Count > 0;
         });
}

bool Level::IsGoalsCompleted() const {
  return std::all_of(Goals.begin(), Goals.end(),
                     [&](const Goal& goal) { return IsGoalCompleted(goal.Type); });
}

bool Level::IsGoalCompleted(ItemType itemType) const {
  return std::all_of(Goals.begin(), Goals.end(), [&](const Goal& goal) {
    return goal.Type != itemType || goal.Count <= ToGoalToItemCounts[size_t(Index(itemType))];
  });
}

void Level::DecreaseGoal(ItemType goalType, bool flightIsCounted) {
  if (_phase == LevelPhase::GivenUp) return;
  // As long as there is soap, more bubbles may appear, so the bubble goal doesn't get its check mark yet.
  const bool skipCheckAnimation = goalType == ItemType::Bubble && CanBeCollected(ItemType::Soap);
  for (size_t i = 0; i < Goals.size(); ++i) {
    if (Goals[i].Type != goalType) continue;
    Goals[i].Decrease(1);
    StopRefillIfNeeded(goalType, Goals[i]);
    if (!CurrentTopPanel) continue;
    CurrentTopPanel->UpdateGoalCount(int(i), Goals[i].Count, skipCheckAnimation);
    // PlayGoalCollectHit ends a flight, so a piece that didn't fly has to be added to the flights first.
    if (!flightIsCounted) CurrentTopPanel->IncreaseActiveCollectAnimationtCount(int(i));
    CurrentTopPanel->PlayGoalCollectHit(int(i));
    if (goalType == ItemType::Soap && Goals[i].Count == 0) CompleteBubbleGoal(*this);
  }
  const bool allDone =
      std::all_of(Goals.begin(), Goals.end(), [](const Goal& goal) { return goal.Count == 0; });
  if (allDone && _phase == LevelPhase::Playing) Win();
}

void Level::IncreaseGoal(ItemType goalType) {
  for (size_t i = 0; i < Goals.size(); ++i) {
    if (Goals[i].Type != goalType) continue;
    Goals[i].Increase(1);
    if (CurrentTopPanel) CurrentTopPanel->UpdateGoalCount(int(i), Goals[i].Count);
  }
}

void Level::PreCheckDecreaseGoal(ItemType goalType) {
  for (const Goal& goal : Goals) {
    const int flying = ToGoalToItemCounts[size_t(Index(goalType))] + 1;
    if (goal.Count > (goal.Type == goalType ? flying : 0)) return;
  }
  if (!_lastFlightRoutine.Running()) _lastFlightRoutine = StartRoutine(BlockInputWhileMoving());
}

// Blocks taps until nothing moves any more. Called when the pieces in flight are expected to complete the
// goals. If they don't, for example because a goal now requires more pieces, play continues.
engine::Routine Level::BlockInputWhileMoving() {
  const InputBlocker blocker = BlockInput();
  const engine::Hold jelly = JellyItemManager->Disable();
  do co_await engine::NextFrame();
  while (FallManager::AreThereActiveAnimations());
}

}  // namespace game
