#include "map/star_chest_initial_open_animation.h"

#include "map/star_chest_display.h"
#include "play/map_tutorial.h"

namespace game {
namespace {
constexpr float TutorialDelay = 0.5f;  // seconds
}

void StarChestInitialOpenAnimation::Process(bool, bool, Completion onComplete) {
  if (!MapTutorial::ShouldDisplayStarChestOpenTutorial()) return onComplete(false);
  _starChestDisplay->ShowTutorial(*_mapTutorialReference, TutorialDelay, EnableTaps(onComplete));
}

}  // namespace game
