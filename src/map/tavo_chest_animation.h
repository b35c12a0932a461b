// Opens the level chest if the last win has filled it.
#pragma once

#include "engine/object.h"
#include "map/map_animation.h"

namespace engine {
class Template;
}

namespace game {

class TavoChestDisplay;

// Opens the chest on the map if the last win has filled it. Also points at the player's first chest until
// they have opened it.
class TavoChestAnimation : public MapAnimation {
 public:
  TavoChestAnimation(TavoChestDisplay& tavoChestDisplay, const engine::Template& mapTutorialReference)
      : _tavoChestDisplay(tavoChestDisplay), _mapTutorialReference(&mapTutorialReference) {}
  void Process(bool wasSomethingShown, bool willMoreBeShown, Completion onComplete) override;

 private:
  engine::Ref<TavoChestDisplay> _tavoChestDisplay;
  const engine::Template* _mapTutorialReference;
};

}  // namespace game
