#include "board/hint_manager.h"

#include <algorithm>

#include "board/cell.h"
#include "board/fall_manager.h"
#include "board/level.h"
#include "board/level_builder.h"
#include "board/shuffle_manager.h"
#include "board/tessary_grid.h"
#include "engine/loop.h"
#include "engine/tween.h"
#include "items/collector_items_controller.h"
#include "items/solid_color_item.h"
#include "items/special_item.h"
#include "play/tutorial_manager.h"
#include "shell/slow_check_time.h"

namespace game {
namespace {

const engine::Register<HintManager> registered{"HintManager"};

// Number of seconds for which hints are disabled during a shuffle. The shuffle takes a little longer, so the
// hints return while the cubes are still flying.
constexpr float HintPauseSeconds = 0.8f;
// From this level on, UpdateGoalHints has no effect.
constexpr int FirstLevelWithoutGoalHints = 6;

bool IsBoardSettled() {
  return !FallManager::AreThereActiveAnimations() && !FallManager::AreFallsBlocked() &&
         !CollectorItemsController::HasPendingLaunches();
}

void ShowMark(SolidColorItem& cube, const MatchGroup& group) {
  if (!group.CanGenerateSpecialItem)
    cube.UpdateSprites(ItemType::None);
  else if (!group.AtLeastOneFalling)
    cube.UpdateSprites(group.SpecialItemType);
}

}  // namespace

// Prepares for a new attempt.
void HintManager::SceneReloadedSetups(Level& level) {
  _currentLevel = level;
  _allMatches.clear();
  _allMatches.reserve(size_t(MaxBoardSize) * MaxBoardSize);
  HintBlockers.Reset();
  ShuffleBlockers.Reset();
  _comboHintsEnabled = true;
  _lastStuckFrame = 0;
  UpdateGoalHints();
}

void HintManager::UpdateGoalHints() {
  if (!_currentLevel || _currentLevel->Attempt.LevelNo >= FirstLevelWithoutGoalHints) return;
  GoalTypes.clear();
  for (const Goal& goal : _currentLevel->Goals)
    if (goal.Count > 0) GoalTypes.push_back(AsMatchType(goal.Type));
}

void HintManager::OnLateFrame() {
  if (HintBlockers.IsHeld() || SlowCheckTime::ShouldPass() || TutorialManager::TutorialActive()) return;
  if (!_currentLevel || !*LevelBuilder::BackgroundAssetsLoaded) return;
  _allMatches.clear();
  _currentLevel->CurrentGrid->PopulateAllMatchesIntoList(_allMatches);
  HandleDeadEnd(CheckGroups());
}

// Shows the hints of all groups, and counts the groups.
HintManager::GroupCounts HintManager::CheckGroups() {
  GroupCounts count;
  for (const MatchGroup& group : _allMatches) {
    if (group.CanMatchExplode) ++count.Explodable;
    const Cell& first = *group.ClickedCell;
    if (first.HasItem() && first.CurrentItem()->IsSpecialItem() && !first.HasCellItem()) ++count.SpecialItems;
    const bool isShownAsCombo = ShowHints(group);
    if (isShownAsCombo) ++count.Combos;
  }
  return count;
}

// Shows the hints on the pieces of a group. Returns whether any of them shows that the group is a combo.
bool HintManager::ShowHints(const MatchGroup& group) {
  bool isShownAsCombo = false;
  for (Cell* cell : group.AllCells) {
    if (!cell->HasItem()) continue;
    Item& item = *cell->CurrentItem();
    if (item.IsSpecialItem()) {
      if (!_comboHintsEnabled || item.IsFalling) continue;
      static_cast<SpecialItem&>(item).DisplayComboHint(group.CanGenerateCombo);
      isShownAsCombo = group.CanGenerateCombo;
    } else if (item.CanBeMatchable() && IsCube(item.GetItemType())) {
      ShowMark(static_cast<SolidColorItem&>(item), group);
    }
  }
  return isShownAsCombo;
}

// If the player is stuck, shuffles the board, offers more moves or ends the level. Waits until the board has
// settled and the player has been stuck in two consecutive frames: a piece that has just landed, such as a
// duck, may still leave the board and win the level.
void HintManager::HandleDeadEnd(GroupCounts count) {
  if (_currentLevel->LevelWon() || !IsBoardSettled()) return;
  // Combos alone don't count: without a group of cubes, the board is shuffled.
  const bool hasCubeGroup = count.Explodable > count.Combos;
  if (hasCubeGroup && _currentLevel->MovesLeft() > 0) return;
  const uint64_t frame = engine::Loop::CurrentFrame();
  const bool wasStuckBefore = _lastStuckFrame != 0 && _lastStuckFrame + 1 == frame;
  _lastStuckFrame = frame;
  if (!wasStuckBefore) return;
  if (hasCubeGroup)
    _currentLevel->LostLevel();
  else
    ShuffleOrLose(count);
}

// Shuffles the board if possible. Otherwise, the attempt is lost, unless the player can still use a special
// item.
void HintManager::ShuffleOrLose(GroupCounts count) {
  const auto cells = _currentLevel->CurrentGrid->WalkOnExistings();
  const bool areCellsOpen =
      std::all_of(cells.begin(), cells.end(), [](const Cell* cell) { return cell->CanItemsFallInside(); });
  if (ShuffleBlockers.IsHeld() || !areCellsOpen) return;
  if (ShuffleManager::TryShuffle(*_currentLevel->CurrentGrid)) {
    _hintBlocker = DisableHints();
    engine::CallLater(*this, HintPauseSeconds, [this] { _hintBlocker.Release(); });
  } else if (count.SpecialItems == 0) {
    _currentLevel->LostLevelWithoutExtraMoves();
  } else if (_currentLevel->MovesLeft() <= 0) {
    _currentLevel->LostLevel();
  }
}

void HintManager::DisableComboHints() {
  _comboHintsEnabled = false;
  for (Cell* cell : _currentLevel->CurrentGrid->WalkOnExistings())
    if (cell->HasItem() && cell->CurrentItem()->IsSpecialItem())
      static_cast<SpecialItem*>(cell->CurrentItem())->DisplayComboHint(false);
}

void HintManager::StopSpecialItemMarks() {
  for (Cell* cell : _currentLevel->CurrentGrid->WalkOnExistings())
    if (cell->HasItem() && IsCube(cell->CurrentItem()->GetItemType()))
      static_cast<SolidColorItem*>(cell->CurrentItem())->UpdateSprites(ItemType::None);
}

}  // namespace game
