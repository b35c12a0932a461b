#include "map/daily_bonus_tutorial_animation.h"

#include "map/daily_bonus_display.h"
#include "play/map_tutorial.h"

namespace game {
namespace {
constexpr float ArrowOffset = 2.1f;  // below the icon
}

void DailyBonusTutorialAnimation::Process(bool, bool, Completion onComplete) {
  if (!MapTutorial::ShouldDisplayDailyBonusTutorial()) return onComplete(false);
  MapTutorial::CompleteDailyBonusTutorial();
  _dailyBonusDisplay->ShowTutorial(*_mapTutorialReference, ArrowOffset, EnableTaps(onComplete));
}

}  // namespace game
