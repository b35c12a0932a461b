// Highlights a counter when a flying coin or life reaches it.
#pragma once

#include <cstdint>

#include "engine/tween.h"

namespace engine {
class Sprite;
class Template;
}  // namespace engine

namespace game {

// Makes the icon of a counter shrink for a moment, glow and emit sparks. If several coins or lives land
// within two frames, the effect only plays once.
class CounterHitEffect {
 public:
  // Plays the effect. `glow`: may be null; `sparks`: template with an engine::Effect.
  void Play(engine::Node& icon, engine::Sprite* glow, const engine::Template& sparks);

 private:
  engine::Tween _hitTween;
  uint64_t _lastPlayedFrame = 0;
};

}  // namespace game
