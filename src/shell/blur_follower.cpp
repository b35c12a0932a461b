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
  const Pose now{target.WorldPosition(), target.Rotation(), target.Scale()};
  const size_t size = size_t(std::max(DelayInFrames, 1));
  if (_poses.size() < size)
    _poses.push_back(now);
  else
    _poses[_next] = now;
  _next = (_next + 1) % size;
  if (_poses.size() < size) return;

  const Pose& oldest = _poses[_next];
  engine::Node& ghost = GhostSpriteRenderer->Host();
  GhostSpriteRenderer->SetEnabled(true);
  ghost.SetWorldPosition(oldest.Position + engine::Vec3(0, 0, float(DelayInFrames) / 100));
  ghost.SetRotation(oldest.Rotation);
  ghost.SetScale(oldest.Scale);
}

}  // namespace game
