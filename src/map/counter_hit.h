// A counter gives way when something lands in it.
#pragma once

#include <cstdint>

#include "engine/tween.h"

namespace engine {
class Sprite;
class Template;
}  // namespace engine

namespace game {

// The icon shrinks for a moment, glows and throws sparks. What lands right after another thing shows nothing
// of its own.
class CounterHit {
 public:
  // The sparks need a pool (ObjectPool). The glow may be none.
  void Play(engine::Node& icon, engine::Sprite* glow, const engine::Template& particle);

 private:
  engine::Tween _sequence;
  uint64_t _lastFrame = 0;
};

}  // namespace game
