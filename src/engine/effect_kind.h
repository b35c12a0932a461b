// Effects such as sparks, chips, smoke and confetti, as described in assets/effects/README.md.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/ease.h"
#include "engine/math.h"
#include "engine/picture.h"

namespace engine {

class Value;

// A range for random values. In files, a single number stands for a fixed value.
struct FloatRange {
  float Min = 0, Max = 0;
  float At(float fraction) const { return Min + (Max - Min) * fraction; }
};
bool ReadField(const Value& value, FloatRange& field);

// One type of particle in an effect. assets/effects/README.md explains each member, some under a shorter
// name.
struct EffectPart {
  struct Burst {
    float Time = 0;
    FloatRange Count;
  };

  std::string Name;
  std::vector<engine::Picture> Pictures;
  int Order = 0;
  bool IsAdditive = false;
  bool StaysInPlace = false;       // whether sparks stay in place when the node moves
  bool UsesEffectColor = false;    // whether sparks are tinted with Effect::Color
  bool UsesEffectPicture = false;  // whether all sparks show the picture with the index Effect::Frame

  std::vector<Burst> Bursts;
  float RepeatInterval = 0;          // seconds between repeats of the bursts; 0 for none
  float Rate = 0, RateDuration = 0;  // sparks per second, and for how many seconds; 0 for no end
  float Delay = 0;                   // in seconds
  FloatRange Life{1, 1};             // in seconds

  Vec2 Offset{0, 0}, Area{0, 0}, Acceleration{0, 0};
  FloatRange Radius, Angle{0, 360}, Speed;
  float Drag = 0;
  bool MovesOutward = false;   // away from the centre, instead of in the direction `Angle`
  bool PointsForward = false;  // in the direction of movement, instead of by `Turn` and `Spin`

  FloatRange Size{1, 1}, Turn, Spin, Flips;
  Curve SizeCurve{{{0, 1}}}, AlphaCurve{{{0, 1}}};  // factors, from the start (0) to the end (1) of the life
  std::vector<Color> Colors{White};
  std::optional<Color> LastColor;
  // Seed of the random values. An object and its shadow share the same seed, so their sparks match.
  uint64_t Seed = 0;
};

struct EffectKind {
  std::vector<EffectPart> Parts;

  // Returns the effect at assets/effects/<name>.json, which is read once per run. If the file is missing or
  // invalid, logs an error and returns null.
  static const EffectKind* Find(std::string_view name);
  // Parses an effect. Throws a ValueError if the text is invalid.
  static EffectKind FromText(std::string_view text);
};
// Finds the effect that a template refers to by name.
bool ReadField(const Value& value, const EffectKind*& field);

}  // namespace engine
