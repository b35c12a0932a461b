// How a movement is spread over its time.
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
  // Quadratic out: what every tween uses when nothing else is said.
  Default = OutQuad,
};
ValueNames EnumNames(Ease);

// The eased fraction of a fraction 0 to 1. `overshoot` is how far the back eases pass the target; the elastic
// ones take it as their amplitude, which counts from 1 on.
float Eased(Ease ease, float t, float overshoot = 1.70158f);

// A smooth curve through points in the order of their times. It keeps the first and the last value outside.
struct Curve {
  struct Key {
    float Time = 0, Value = 0;
  };
  std::vector<Key> Keys;
  float At(float time) const;
  // So that a tween can take it for its ease.
  float operator()(float time) const { return At(time); }
};
// Templates write it as a list of pairs: [[0, 0], [0.4, 1.2], [1, 1]].
bool ReadField(const Value& value, Curve& field);

}  // namespace engine
