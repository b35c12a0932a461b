// Advances the game by seconds instead of frames.
#pragma once

#include <cmath>

#include "engine/loop.h"

namespace support {

// Runs the game steps of this time, rounded up to whole steps. Needs an engine::Loop.
inline void Advance(double seconds) {
  constexpr double roundingErrors = 1e-3;
  const int steps = int(std::ceil(seconds * engine::StepsPerSecond - roundingErrors));
  for (int i = 0; i < steps; ++i) engine::Loop::Instance()->Step();
}

}  // namespace support
