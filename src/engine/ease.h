// How a movement is spread over its time.
#pragma once

#include <functional>
#include <vector>

namespace engine {

enum class Ease : unsigned char {
  Linear,
  InSine,
  OutSine,
  InOutSine,
  InQuad,
  OutQuad,
  InOutQuad,
  InCubic,
  OutCubic,
  InOutCubic,
  InQuart,
  OutQuart,
  InOutQuart,
  InExpo,
  OutExpo,
  InOutExpo,
  InBack,
  OutBack,
  InOutBack,
  InElastic,
  OutElastic,
  InOutElastic,
  InBounce,
  OutBounce,
  InOutBounce,
  // Quadratic out: what every tween uses when nothing else is said.
  Default = OutQuad,
};

// The eased fraction of a fraction 0 to 1. `overshoot` is how far the back eases pass the target.
float Eased(Ease ease, float t, float overshoot = 1.70158f);

// A curve through points {time, value}, each 0 to 1, smooth in between. Templates write it as a list of
// pairs.
struct Curve {
  struct Key {
    float Time, Value, InSlope, OutSlope;
  };
  std::vector<Key> Keys;
  float At(float time) const;
};

}  // namespace engine
