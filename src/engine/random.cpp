#include "engine/random.h"

#include <random>

namespace engine {
namespace {
constinit Random gameplay, visuals;
}

Random& Random::Gameplay() { return gameplay; }
Random& Random::Visuals() { return visuals; }

void Random::Seed(uint64_t seed) {
  gameplay.SetState(seed);
  visuals.SetState(~seed);
}

uint64_t Random::Entropy() {
  std::random_device device;
  return uint64_t(device()) << 32 | device();
}

// Returns the next number of the SplitMix64 generator.
uint64_t Random::Next() {
  uint64_t mixed = _state += 0x9E3779B97F4A7C15;
  mixed = (mixed ^ mixed >> 30) * 0xBF58476D1CE4E5B9;
  mixed = (mixed ^ mixed >> 27) * 0x94D049BB133111EB;
  return mixed ^ mixed >> 31;
}

int Random::Range(int min, int max) {
  if (max <= min) return min;
  const uint64_t count = uint64_t(int64_t(max) - min);
  return int(min + int64_t((Next() >> 32) * count >> 32));
}

float Random::Range(float min, float max) { return min + (max - min) * Value(); }

float Random::Value() { return float(Next() >> 40) * 0x1p-24f; }

}  // namespace engine
