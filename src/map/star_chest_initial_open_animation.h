// Points at a star chest that was already full when the game was started.
#pragma once

#include "engine/object.h"
#include "map/map_animation.h"

namespace engine {
class Template;
}

namespace game {

class StarChestDisplay;

// Points at the star chest if it is full and the player has never opened one. The arrow stays until the
// player taps the chest.
class StarChestInitialOpenAnimation : public MapAnimation {
 public:
  StarChestInitialOpenAnimation(StarChestDisplay& starChestDisplay,
                                const engine::Template& mapTutorialReference)
      : _starChestDisplay(starChestDisplay), _mapTutorialReference(&mapTutorialReference) {}
  void Process(bool wasSomethingShown, bool willMoreBeShown, Completion onComplete) override;

 private:
  engine::Ref<StarChestDisplay> _starChestDisplay;
  const engine::Template* _mapTutorialReference;
};

}  // namespace game
