#include "play/bounce_on_fall.h"

#include "board/fall_animation.h"
#include "engine/node.h"

namespace game {
using engine::Ease;

namespace {

const engine::Register<BounceOnFall> registered{"BounceOnFall"};

constexpr float DistanceInMaximumSpeed = 0.08f, BounceTimeInMaximumSpeed = 0.12f;

}  // namespace

void BounceOnFall::StartFall() { _fallDeformAnimation.Kill(); }

void BounceOnFall::EndFall(float crashSpeed) {
  _fallDeformAnimation.Kill();
  const float strength = crashSpeed / FallAnimation::MaxCrashSpeed;
  const float rest = Host().Position().y;
  engine::Sequence bounces;
  for (const float part : {1.0f, 1.0f / 3}) {
    const float height = rest + strength * DistanceInMaximumSpeed * part;
    const float seconds = strength * BounceTimeInMaximumSpeed * part;
    bounces.Append(engine::MoveToY(Host(), height, seconds).SetEase(Ease::OutSine));
    bounces.Append(engine::MoveToY(Host(), rest, seconds).SetEase(Ease::InSine));
  }
  _fallDeformAnimation = bounces.SetTarget(*this);
}

}  // namespace game
