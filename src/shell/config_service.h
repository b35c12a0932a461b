// What the device covers of the screen.
#pragma once

#include "engine/per_run.h"

namespace game {

struct ConfigService {
  // The parts of the screen's height that lie above and below what the device leaves free. A window is free
  // everywhere, unless it plays the part of a phone that isn't. Cameras are fitted with them.
  static inline engine::PerRun<float> ScreenOffsetYFactor{0}, BottomOffsetYFactor{0};

  // The same in world units.
  static float GetScreenOffsetY();
  static float GetBottomOffsetY();
  static float GetHalfBottomOffsetY() { return GetBottomOffsetY() / 2; }

  // How high a banner stands in the scene that is shown, in world units; 0 without one. Cameras leave room
  // for it when their scene begins.
  static inline engine::PerRun<float> BannerHeight{0};
};

}  // namespace game
