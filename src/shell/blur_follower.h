// The trail of something fast.
#pragma once

#include <vector>

#include "engine/component.h"
#include "engine/math.h"
#include "engine/object.h"

namespace engine {
class Sprite;
}

namespace game {

// Drags a copy behind a moving picture, some frames late.
class BlurFollower : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnCreated() override;
  void OnFrame() override;

  int DelayInFrames = 1;
  engine::Link<engine::Sprite> TargetSpriteRenderer, GhostSpriteRenderer;

 private:
  struct Place {
    engine::Vec3 Position, Rotation, Scale;
  };
  std::vector<Place> _places;  // of the target in the last frames, around in a ring
  size_t _next = 0;
};

}  // namespace game
