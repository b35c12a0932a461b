// Size and position of the visible part of the world.
#pragma once

#include "engine/math.h"
#include "engine/object.h"
#include "engine/per_run.h"

namespace engine {
class Camera;
}

namespace game {

// The visible part of the world. Lengths and positions are in world units. The default values are for a 9:16
// phone that shows a width of 7 units.
struct CameraMetrics {
  engine::Ref<engine::Camera> CurrentCamera;
  float Width = 7, Height = 112.0f / 9;
  float OrtographicSize = 56.0f / 9;  // half the height
  float Aspect = 9.0f / 16;           // width divided by height
  // Centres of the screen and of its edges.
  engine::Vec3 Center{0, 0, 0};
  engine::Vec3 Left{-3.5f, 0, 0}, Right{3.5f, 0, 0};
  engine::Vec3 Top{0, 56.0f / 9, 0}, Bottom{0, -56.0f / 9, 0};
  // Shape of the screen. IsIpad: tablet. IsIphone4: 2:3 or wider, like short phones and tablets. IsIphoneX:
  // unused, always false.
  bool IsIpad = false, IsIphone4 = false, IsIphoneX = false;
  bool IsShorterThan16x9 = false, IsLongerThan16x9 = false;
};

// Metrics of the current camera, such as CameraHelper->Width. Set by CameraSizer.
inline engine::PerRun<CameraMetrics> CameraHelper;

}  // namespace game
