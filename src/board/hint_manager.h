// Shows what is worth a tap, and finds out when nothing is.
#pragma once

#include <vector>

#include "board/match_group.h"
#include "engine/component.h"
#include "engine/hold.h"
#include "engine/per_run.h"

namespace game {

class Level;

// Looks over the board in nearly every frame. Cubes show the special item that their group would make,
// special items the combo; a board without a move is shuffled, and a level that can't go on is lost. Pieces
// that set off by themselves have done so before.
class HintManager : public engine::Component, public engine::SingleInstance<HintManager> {
 public:
  void OnLateFrame() override;

  // A new attempt: everything is on, and all holds are forgotten.
  void SceneReloadedSetups(Level& level);

  // Nothing is looked over while a hold is kept: open settings, a selected booster, a shuffle, the end of a
  // level.
  [[nodiscard]] engine::Hold DisableHints() { return HintsDisabled.Take(); }
  engine::HoldCounter HintsDisabled{"hints"};
  // The board isn't shuffled by itself while a hold is kept.
  [[nodiscard]] engine::Hold IncreaseShuffleBlocker() { return ShuffleBlockers.Take(); }
  engine::HoldCounter ShuffleBlockers{"shuffle"};

  // Special items show no combos any more in this level.
  void DisableComboHints();
  // All cubes look plain again.
  void StopSpecialItemMarks();
  // A goal was met: in the first levels, the colours still needed are kept in GoalTypes.
  void UpdateGoalHints();
  std::vector<MatchType> GoalTypes;

 private:
  // What one look over the board has found.
  struct Count {
    int Explodable = 0;    // groups that a tap would explode, combos included
    int Combos = 0;        // groups of special items at rest that would merge
    int SpecialItems = 0;  // groups that begin with a special item that can be tapped
  };
  Count ShowHints();
  void CheckEnd(Count count);
  void Shuffle(Count count);

  engine::Ref<Level> _currentLevel;
  std::vector<MatchGroup> _allMatches;  // of one look; keeps its memory
  bool _comboHintsEnabled = true;
  uint64_t _lastLostCheck = 0;  // frame in which the player was found stuck; 0 for never
  engine::Hold _shuffling;
};

}  // namespace game
