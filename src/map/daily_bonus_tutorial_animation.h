// Points at the icon of the player's first daily bonus.
#pragma once

#include "engine/object.h"
#include "map/map_animation.h"

namespace engine {
class Template;
}

namespace game {

class DailyBonusDisplay;

// Points at the icon of the daily bonus. The tutorial ends when the player has closed the bonus dialog or
// tapped outside the icon.
class DailyBonusTutorialAnimation : public MapAnimation {
 public:
  DailyBonusTutorialAnimation(DailyBonusDisplay& dailyBonusDisplay,
                              const engine::Template& mapTutorialReference)
      : _dailyBonusDisplay(dailyBonusDisplay), _mapTutorialReference(&mapTutorialReference) {}
  void Process(bool wasSomethingShown, bool willMoreBeShown, Completion onComplete) override;

 private:
  engine::Ref<DailyBonusDisplay> _dailyBonusDisplay;
  const engine::Template* _mapTutorialReference;
};

}  // namespace game
