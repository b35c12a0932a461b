// Pauses endless animations in the scene behind a dialog.
#pragma once

#include "engine/hold.h"
#include "engine/node.h"

namespace engine {

// Pauses endless animations while the scene is dimmed behind a dialog, that is, while `Dimming()` is held.
// These clips, effects and tweens are only decoration, but would force the screen to be redrawn all the time.
// When the dimming ends, they continue where they stopped. Animations that come to an end aren't paused.
struct Backdrop {
  static HoldCounter& Dimming();
  // Whether endless animations of this node are paused now.
  static bool IsPaused(const Node& node) { return Dimming().IsHeld() && node.Layer < Layer::Dialogs; }
};

}  // namespace engine
