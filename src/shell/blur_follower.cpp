#include "shell/blur_follower.h"

#include <algorithm>

#include "engine/fields.h"
#include "engine/node.h"
#include "engine/sprite.h"

namespace game {
namespace {
const engine::Register<BlurFollower> registered{"BlurFollower"};
}

void BlurFollower::Describe(engine::Fields& fields) {
  fields("DelayInFrames", DelayInFrames);
  fields("TargetSpriteRenderer", TargetSpriteRenderer);
  fields("GhostSpriteRenderer", GhostSpriteRenderer);
}

void BlurFollower::OnCreated() {
  GhostSpriteRenderer->SetEnabled(false);
  _poses.reserve(size_t(std::max(DelayInFrames, 1)));
}

void BlurFollower::OnFrame() {
  const engine::Node& target = TargetSpriteRenderer->Host();
  const Pose current{target.WorldPosition(), target.Rotation(), target.Scale()};
  const size_t poseCount = size_t(std::max(DelayInFrames, 1));
  if (_poses.size() < poseCount)
    _poses.push_back(current);
  else
    _poses[_oldest] = current;
  _oldest = (_oldest + 1) % poseCount;
  if (_poses.size() < poseCount) return;  // the target hasn't existed for long enough

  const Pose& oldest = _poses[_oldest];
  engine::Node& ghost = GhostSpriteRenderer->Host();
  GhostSpriteRenderer->SetEnabled(true);
  ghost.SetWorldPosition(oldest.Position + engine::Vec3(0, 0, float(DelayInFrames) / 100));
  ghost.SetRotation(oldest.Rotation);
  ghost.SetScale(oldest.Scale);
}

}  // namespace game
