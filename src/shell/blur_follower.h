// Motion trail of a fast-moving picture.
#pragma once

#include <vector>

#include "engine/component.h"
#include "engine/math.h"
#include "engine/object.h"

namespace engine {
class Sprite;
}

namespace game {

// Shows a copy of a moving picture where the picture was a few frames ago.
class BlurFollower : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnCreated() override;
  void OnFrame() override;

  int DelayInFrames = 1;
  engine::Link<engine::Sprite> TargetSpriteRenderer, GhostSpriteRenderer;

 private:
  struct Pose {
    engine::Vec3 Position, Rotation, Scale;
  };
  std::vector<Pose> _poses;  // the target's positions in the last frames, as a ring buffer
  size_t _oldest = 0;        // index of the pose to replace next
};

}  // namespace game
