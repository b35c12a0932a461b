#include "map/tavo_chest_animation.h"

#include "map/tavo_chest_display.h"
#include "play/map_tutorial.h"
#include "shell/constants.h"

namespace game {

void TavoChestAnimation::Process(bool status, bool shouldWaitForNextProcess, Completion onComplete) {
  if (!_tavoChestDisplay->Host().Active()) return onComplete(false);  // replaced by the league's display
  _tavoChestDisplay->UpdateDisplayWithGlowAnimation(true);
  if (!MapTutorial::ShouldDisplayTavoChestOpenTutorial()) return onComplete(false);
  _tavoChestDisplay->ShowTutorial(*_mapTutorialReference, Constants::PointFiveSeconds,
                                  EnableTapsUntilDialogsClose(onComplete));
}

}  // namespace game
