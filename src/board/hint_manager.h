// Marks groups that are worth a tap, and detects when no move is possible.
#pragma once

#include <vector>

#include "board/match_group.h"
#include "engine/component.h"
#include "engine/hold.h"
#include "engine/per_run.h"

namespace game {

class Level;

// Marks cubes whose group would create a special item, and special items that can be combined. If no move is
// possible, shuffles the board; if the level can't continue, offers more moves or ends it as lost. Runs late
// in the frame, after the updates of pieces that can move without a tap, such as ducks that leave the
// board.
class HintManager : public engine::Component, public engine::SingleInstance<HintManager> {
 public:
  void OnLateFrame() override;

  // Called when a new attempt starts. Enables all hints and releases all holds.
  void SceneReloadedSetups(Level& level);

  // Disables the hints, automatic shuffles and the check for a lost level as long as the hold exists. Used at
  // the end of a level, and while the settings are open, a booster is selected or cubes are shuffled.
  [[nodiscard]] engine::Hold DisableHints() { return HintBlockers.Take(); }
  engine::HoldCounter HintBlockers{"hints"};
  // Prevents automatic shuffles as long as the hold exists.
  [[nodiscard]] engine::Hold IncreaseShuffleBlocker() { return ShuffleBlockers.Take(); }
  engine::HoldCounter ShuffleBlockers{"shuffle"};

  // Stops marking special items that can be combined, for the rest of this level.
  void DisableComboHints();
  // Removes the special item marks from all cubes.
  void StopSpecialItemMarks();
  // Called when a goal has been met. Updates GoalTypes, the colours that the goals still need. Has an effect
  // only in the first levels.
  void UpdateGoalHints();
  std::vector<MatchType> GoalTypes;

 private:
  // Result of one check of the board.
  struct GroupCounts {
    int Explodable = 0;    // groups of at least two pieces, including combos
    int Combos = 0;        // groups of special items at rest that would merge
    int SpecialItems = 0;  // groups whose first piece is a special item that can be tapped
  };
  GroupCounts CheckGroups();
  bool ShowHints(const MatchGroup& group);
  void HandleDeadEnd(GroupCounts count);
  void ShuffleOrLose(GroupCounts count);

  engine::Ref<Level> _currentLevel;
  std::vector<MatchGroup> _allMatches;  // groups found by the last check; reused to avoid allocations
  bool _comboHintsEnabled = true;
  uint64_t _lastStuckFrame = 0;  // last frame in which the player was stuck; 0 for never
  engine::Hold _hintBlocker;
};

}  // namespace game
