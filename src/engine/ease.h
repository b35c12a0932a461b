// Easing functions and curves for movements.
#pragma once

#include <vector>

#include "engine/enum_names.h"

namespace engine {

class Value;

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
  // Default ease of all tweens except sequences.
  Default = OutQuad,
};
ValueNames EnumNames(Ease);

// Returns the eased value of `t`, a fraction from 0 to 1. `overshoot`: how far an ease such as OutBack passes
// the target, or the amplitude of an ease such as OutElastic. Amplitudes below 1 count as 1.
float Eased(Ease ease, float t, float overshoot = 1.70158f);

// A smooth curve through points, which are sorted by time. It is constant before the first and after the last
// point.
struct Curve {
  struct Key {
    float Time = 0, Value = 0;
  };
  std::vector<Key> Keys;
  float At(float time) const;
  // Lets a tween use the curve as its ease.
  float operator()(float time) const { return At(time); }
};
// Reads a curve from a list of times and values, such as [[0, 0], [0.4, 1.2], [1, 1]].
bool ReadField(const Value& value, Curve& field);

}  // namespace engine
