#include "engine/ease.h"

#include <algorithm>
#include <cmath>

#include "engine/make_enum_names.h"
#include "engine/math.h"
#include "engine/value.h"

namespace engine {
namespace {

// Families of easing functions. Only the In variant of each family is defined. Out is its mirror image, and
// InOut consists of half of each. After Linear, `Ease` lists these three variants of each family, in this
// order.
enum class Family { Linear, Sine, Quad, Cubic, Quart, Expo, Back, Elastic, Bounce };
enum class Variant { In, Out, InOut };

// Follows four parabolas: a fall, and three bounces, each lower than the one before.
float Bounced(float t) {
  constexpr float strength = 7.5625f, width = 2.75f;
  const auto parabola = [t](float middle, float height) {
    const float distance = t - middle / width;
    return strength * distance * distance + height;
  };
  if (t < 1 / width) return parabola(0, 0);
  if (t < 2 / width) return parabola(1.5f, 0.75f);
  if (t < 2.5f / width) return parabola(2.25f, 0.9375f);
  return parabola(2.625f, 0.984375f);
}

float Elastic(float t, float amplitude) {
  constexpr float period = 0.3f;
  amplitude = std::max(amplitude, 1.0f);
  const float shift = period / (2 * Pi) * std::asin(1 / amplitude);
  return -amplitude * std::exp2(10 * (t - 1)) * std::sin((1 - t - shift) * 2 * Pi / period);
}

float EaseIn(Family family, float t, float overshoot) {
  switch (family) {
    case Family::Linear:
      return t;
    case Family::Sine:
      return 1 - std::cos(t * Pi / 2);
    case Family::Quad:
      return t * t;
    case Family::Cubic:
      return t * t * t;
    case Family::Quart:
      return t * t * t * t;
    case Family::Expo:
      return std::exp2(10 * (t - 1));
    case Family::Back:
      return t * t * ((overshoot + 1) * t - overshoot);
    case Family::Elastic:
      return Elastic(t, overshoot);
    case Family::Bounce:
      return 1 - Bounced(1 - t);
  }
  return t;
}

}  // namespace

ValueNames EnumNames(Ease) { return Names<Ease, 25>(); }

float Eased(Ease ease, float t, float overshoot) {
  if (t <= 0) return 0;
  if (t >= 1) return 1;
  if (ease == Ease::Linear) return t;
  const int indexAfterLinear = int(ease) - 1;  // InSine, OutSine, InOutSine, InQuad, OutQuad …
  const Family family = Family(indexAfterLinear / 3 + 1);
  const Variant variant = Variant(indexAfterLinear % 3);
  if (variant == Variant::In) return EaseIn(family, t, overshoot);
  if (variant == Variant::Out) return 1 - EaseIn(family, 1 - t, overshoot);
  // The halves of InOut are scaled down by 2. This factor makes them overshoot twice as far before that.
  if (family == Family::Back) overshoot *= 1.525f;
  return t < 0.5f ? EaseIn(family, 2 * t, overshoot) / 2 : 1 - EaseIn(family, 2 - 2 * t, overshoot) / 2;
}

float Curve::At(float time) const {
  if (Keys.empty()) return 0;
  const auto next = std::ranges::upper_bound(Keys, time, {}, &Key::Time);
  if (next == Keys.begin()) return Keys.front().Value;
  if (next == Keys.end()) return Keys.back().Value;
  const Key &a = next[-1], &b = next[0];
  const float width = b.Time - a.Time;
  // The slope at each key is the slope of the line between its left and right neighbours.
  auto slope = [&](const Key* key) {
    const Key& left = key == &Keys.front() ? *key : key[-1];
    const Key& right = key == &Keys.back() ? *key : key[1];
    return (right.Value - left.Value) / (right.Time - left.Time) * width;
  };
  // Interpolates between both keys with a cubic Hermite polynomial.
  const float t = (time - a.Time) / width, t2 = t * t, t3 = t2 * t;
  return (2 * t3 - 3 * t2 + 1) * a.Value + (t3 - 2 * t2 + t) * slope(&a) + (3 * t2 - 2 * t3) * b.Value +
         (t3 - t2) * slope(&b);
}

bool ReadField(const Value& value, Curve& field) {
  if (!value.IsList() || !value.Size()) return false;
  field.Keys.clear();
  for (const Value& pair : value.Items()) {
    if (pair.Size() != 2 || !pair[size_t{0}].IsNumber() || !pair[1].IsNumber()) return false;
    const float time = float(pair[size_t{0}].AsNumber());
    if (!field.Keys.empty() && time <= field.Keys.back().Time) return false;
    field.Keys.push_back({time, float(pair[1].AsNumber())});
  }
  return true;
}

}  // namespace engine
