#include "play/bounce_on_fall.h"

#include "board/fall_animation.h"
#include "engine/node.h"

namespace game {
using engine::Ease;

namespace {

const engine::Register<BounceOnFall> registered{"BounceOnFall"};

constexpr float DistanceInMaximumSpeed = 0.08f, BounceTimeInMaximumSpeed = 0.12f;

}  // namespace

void BounceOnFall::Reset() {
  _fallDeformAnimation.Kill();
  Host().SetPosition(engine::Vec2(Host().Position().x, 0));
}

// Bounces twice, the second time a third as high.
void BounceOnFall::EndFall(float crashSpeed) {
  Reset();
  const float strength = crashSpeed / FallAnimation::MaxCrashSpeed;
  engine::Sequence bounces;
  for (const float part : {1.0f, 1.0f / 3}) {
    const float height = strength * DistanceInMaximumSpeed * part;
    const float seconds = strength * BounceTimeInMaximumSpeed * part;
    bounces.Append(engine::MoveToY(Host(), height, seconds).SetEase(Ease::OutSine));
    bounces.Append(engine::MoveToY(Host(), 0, seconds).SetEase(Ease::InSine));
  }
  _fallDeformAnimation = bounces.SetOwner(*this);
}

}  // namespace game
