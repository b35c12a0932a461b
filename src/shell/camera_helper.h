// How much of the world is on the screen.
#pragma once

#include "engine/math.h"
#include "engine/object.h"
#include "engine/per_run.h"

namespace engine {
class Camera;
}

namespace game {

// Lengths and places are in world units. It starts as a 9:16 phone that shows 7 units of width.
struct CameraMetrics {
  engine::Ref<engine::Camera> CurrentCamera;
  float Width = 7, Height = 112.0f / 9;
  float OrtographicSize = 56.0f / 9;  // half the height
  float Aspect = 9.0f / 16;           // width by height
  // The middle of the screen and of its edges.
  engine::Vec3 Center{0, 0, 0};
  engine::Vec3 Left{-3.5f, 0, 0}, Right{3.5f, 0, 0};
  engine::Vec3 Top{0, 56.0f / 9, 0}, Bottom{0, -56.0f / 9, 0};
  // Shapes: a tablet; a short phone; one with a notch, which none is; shorter and longer than 9:16.
  bool IsIpad = false, IsIphone4 = false, IsIphoneX = false;
  bool IsShorterThan16x9 = false, IsLongerThan16x9 = false;
};

// Of the camera that was fitted last: CameraHelper->Width
inline engine::PerRun<CameraMetrics> CameraHelper;

}  // namespace game
