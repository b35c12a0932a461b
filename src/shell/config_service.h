// Areas of the screen that are covered by notches, system bars or a banner.
#pragma once

#include "engine/per_run.h"

namespace game {

struct ConfigService {
  // Heights of the areas at the top and at the bottom of the screen that notches or system bars cover, as
  // fractions of the screen's height. In a window they are 0, unless --notch sets them.
  static inline engine::PerRun<float> ScreenOffsetYFactor{0}, BottomOffsetYFactor{0};

  // Heights of the areas at the top and at the bottom of the screen that notches or system bars cover, in
  // world units.
  static float GetScreenOffsetY();
  static float GetBottomOffsetY();
  static float GetHalfBottomOffsetY() { return GetBottomOffsetY() / 2; }

  // Height of the banner in the current scene, in world units; 0 if there is none. Cameras leave room for the
  // banner when their scene starts.
  static inline engine::PerRun<float> BannerHeight{0};
};

}  // namespace game
