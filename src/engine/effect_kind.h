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

// One type of particle in an effect. assets/effects/README.md explains each member.
struct EffectPart {
  struct Burst {
    float Time = 0;
    FloatRange Count;
  };

  std::string Name;
  std::vector<engine::Picture> Pictures;
  int Order = 0;
  bool Adds = false, Stays = false, Painted = false, Framed = false;

  std::vector<Burst> Bursts;
  float Again = 0, Rate = 0, After = 0, For = 0;
  FloatRange Life{1, 1};

  Vec2 At{0, 0}, Area{0, 0}, Pull{0, 0};
  FloatRange Ring, Angle{0, 360}, Speed;
  float Drag = 0;
  bool Outward = false, Along = false;

  FloatRange Size{1, 1}, Turn, Spin, Flips;
  Curve Sizes{{{0, 1}}}, Alpha{{{0, 1}}};
  std::vector<Color> Colors{White};
  std::optional<Color> Last;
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
