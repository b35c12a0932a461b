#include "shell/auto_ease.h"

#include <cmath>
#include <iterator>

#include "engine/math.h"

namespace game {
namespace {

using engine::Pi;

float Straight(float t) { return t; }
float Quad(float t) { return t * t; }
float Cube(float t) { return t * t * t; }
float Back(float t) { return t * t * (2.70158f * t - 1.70158f); }
float Expo(float t) { return std::exp2(10 * (t - 1)); }
float Sine(float t) { return 1 - std::cos(t * Pi / 2); }
float Elastic(float t) { return -std::exp2(10 * (t - 1)) * std::sin((0.925f - t) * 2 * Pi / 0.3f); }

// The same movement from its other end, and one half of each.
template <Easer::Function In>
float Out(float t) {
  return 1 - In(1 - t);
}
template <Easer::Function In>
float InOut(float t) {
  return t <= 0.5f ? In(2 * t) * 0.5f : Out<In>(2 * t - 1) * 0.5f + 0.5f;
}

}  // namespace

constinit const Easer AutoEase::Linear = Straight;
constinit const Easer AutoEase::QuadIn = Quad, AutoEase::QuadOut = Out<Quad>,
                      AutoEase::QuadInOut = InOut<Quad>;
constinit const Easer AutoEase::CubeIn = Cube, AutoEase::CubeOut = Out<Cube>,
                      AutoEase::CubeInOut = InOut<Cube>;
constinit const Easer AutoEase::BackIn = Back, AutoEase::BackOut = Out<Back>,
                      AutoEase::BackInOut = InOut<Back>;
constinit const Easer AutoEase::ExpoIn = Expo, AutoEase::ExpoOut = Out<Expo>,
                      AutoEase::ExpoInOut = InOut<Expo>;
constinit const Easer AutoEase::SineIn = Sine, AutoEase::SineOut = Out<Sine>,
                      AutoEase::SineInOut = InOut<Sine>;
constinit const Easer AutoEase::ElasticIn = Elastic, AutoEase::ElasticOut = Out<Elastic>,
                      AutoEase::ElasticInOut = InOut<Elastic>;

Easer AutoEase::FromType(AutoEaseType type) {
  const Easer eases[] = {Linear,  QuadIn,    QuadOut,   QuadInOut,  CubeIn,      CubeOut,   CubeInOut,
                         BackIn,  BackOut,   BackInOut, ExpoIn,     ExpoOut,     ExpoInOut, SineIn,
                         SineOut, SineInOut, ElasticIn, ElasticOut, ElasticInOut};
  const size_t place = size_t(type);
  return place < std::size(eases) ? eases[place] : Linear;
}

Easer::Easer(AutoEaseType type) : Easer(AutoEase::FromType(type)) {}

}  // namespace game
