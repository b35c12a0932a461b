// After a win, the level button turns to the next level.
#pragma once

#include "engine/object.h"
#include "map/map_animation.h"

namespace game {

class LevelButton;

class LevelUnlockedAnimation : public MapAnimation {
 public:
  explicit LevelUnlockedAnimation(LevelButton& levelButton) : _levelButton(levelButton) {}
  void Process(bool status, bool shouldWaitForNextProcess, Completion onComplete) override;

 private:
  engine::Ref<LevelButton> _levelButton;
};

}  // namespace game
