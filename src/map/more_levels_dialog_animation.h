// Tells players who have won every level whether a newer version of the game has more levels.
#pragma once

#include "engine/per_run.h"
#include "map/map_animation.h"

namespace game {

// Once per run, tells the player either that a newer version of the game has more levels, or that there are
// no more for now.
class MoreLevelsDialogAnimation : public MapAnimation {
 public:
  explicit MoreLevelsDialogAnimation(int highestLevel) : _highestLevel(highestLevel) {}
  void Process(bool wasSomethingShown, bool willMoreBeShown, Completion onComplete) override;

  static inline engine::PerRun<bool> WasShown{false};

 private:
  int _highestLevel;  // highest level that the player has won
};

}  // namespace game
