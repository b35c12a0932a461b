// Shows the stars of a won level flying to the star chest.
#pragma once

#include "engine/math.h"
#include "engine/object.h"
#include "engine/tween.h"
#include "map/map_animation.h"

namespace game {

class MapTutorial;
class NewMapAnimationController;

// Shows the new stars flying into the chest. When the player gets their first stars, a message explains the
// chest. When the chest is full for the first time, an arrow points at it.
class StaticMapStarCollectAnimation : public MapAnimation {
 public:
  explicit StaticMapStarCollectAnimation(NewMapAnimationController& animationController)
      : _animationController(animationController) {}
  void Process(bool wasSomethingShown, bool willMoreBeShown, Completion onComplete) override;

 private:
  void CreateStarCollectAnimation(engine::Sequence& sequence, int starCollectCount) const;
  engine::Sequence FlyStar(int index, int starCollectCount) const;
  static void ShowStarChestTutorial(NewMapAnimationController& map, Completion onComplete);
  void ExplainStarChest(engine::Sequence& sequence, Completion onComplete) const;

  engine::Ref<NewMapAnimationController> _animationController;
};

}  // namespace game
