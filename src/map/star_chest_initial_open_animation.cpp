#include "map/star_chest_initial_open_animation.h"

#include "map/star_chest_display.h"
#include "play/map_tutorial.h"
#include "shell/constants.h"

namespace game {

void StarChestInitialOpenAnimation::Process(bool status, bool shouldWaitForNextProcess,
                                            Completion onComplete) {
  if (!MapTutorial::ShouldDisplayStarChestOpenTutorial()) return onComplete(false);
  _starChestDisplay->ShowTutorial(*_mapTutorialReference, Constants::PointFiveSeconds,
                                  EnableTaps(onComplete));
}

}  // namespace game
