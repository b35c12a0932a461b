// Pauses endless animations in the scene behind a dialog.
#pragma once

#include "engine/hold.h"
#include "engine/node.h"

namespace engine {

// Pauses endless animations while the scene is dimmed behind a dialog. They are only decoration, but would
// force the screen to be redrawn all the time. When the last hold on `Dimming()` is released, they continue
// where they stopped.
struct Backdrop {
  static HoldCounter& Dimming();
  // Whether endless animations of this node are paused now.
  static bool IsPaused(const Node& node) { return Dimming().IsHeld() && node.Layer < Layer::Dialogs; }
};

}  // namespace engine
