#include "map/tavo_chest_animation.h"

#include "map/tavo_chest_display.h"
#include "play/map_tutorial.h"

namespace game {
namespace {
constexpr float TutorialDelay = 0.5f;  // seconds; the player sees the chest open first
}

void TavoChestAnimation::Process(bool, bool, Completion onComplete) {
  if (!_tavoChestDisplay->Host().Active()) return onComplete(false);  // replaced by the league's display
  _tavoChestDisplay->UpdateDisplayWithGlowAnimation(true);
  if (!MapTutorial::ShouldDisplayTavoChestOpenTutorial()) return onComplete(false);
  _tavoChestDisplay->ShowTutorial(*_mapTutorialReference, TutorialDelay,
                                  EnableTapsUntilDialogsClose(onComplete));
}

}  // namespace game
