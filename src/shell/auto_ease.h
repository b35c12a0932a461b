// The eases of scripted animations.
#pragma once

namespace game {

enum class AutoEaseType : int {
  Linear,
  QuadIn,
  QuadOut,
  QuadInOut,
  CubeIn,
  CubeOut,
  CubeInOut,
  BackIn,
  BackOut,
  BackInOut,
  ExpoIn,
  ExpoOut,
  ExpoInOut,
  SineIn,
  SineOut,
  SineInOut,
  ElasticIn,
  ElasticOut,
  ElasticInOut
};

// Turns the fraction of the time into the fraction of the way. Made from a type or from any such function.
class Easer {
 public:
  using Function = float (*)(float);
  constexpr Easer(Function function) : _function(function) {}
  Easer(AutoEaseType type);
  float operator()(float t) const { return _function(t); }
  bool operator==(const Easer&) const = default;

 private:
  Function _function;
};

struct AutoEase {
  static const Easer Linear, QuadIn, QuadOut, QuadInOut, CubeIn, CubeOut, CubeInOut, BackIn, BackOut,
      BackInOut, ExpoIn, ExpoOut, ExpoInOut, SineIn, SineOut, SineInOut, ElasticIn, ElasticOut, ElasticInOut;
  // The ease of that name; Linear for any other number.
  static Easer FromType(AutoEaseType type);
};

}  // namespace game
