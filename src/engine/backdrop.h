// What moves in the dark behind a dialog, where nobody would miss it.
#pragma once

#include "engine/hold.h"
#include "engine/node.h"

namespace engine {

// While somebody keeps a hold of it, the scene lies in the dark behind a dialog. What moves there for ever,
// and only for looks, waits and then goes on from where it was: clips, effects and tweens that come round
// again and again. So the screen needn't be drawn anew all the time. Whatever has an end goes on.
struct Backdrop {
  static HoldCounter& Dark();
  // Whether that belongs to what waits now.
  static bool Waits(const Node& node) { return Dark().Held() && node.Layer < Layer::Dialogs; }
};

}  // namespace engine
