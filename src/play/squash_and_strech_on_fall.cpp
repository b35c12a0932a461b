#include "play/squash_and_strech_on_fall.h"

#include <algorithm>
#include <cmath>

#include "board/fall_animation.h"
#include "engine/node.h"

namespace game {
using engine::Ease;

namespace {

const engine::Register<SquashAndStrechOnFall> registered{"SquashAndStrechOnFall"};
const engine::Register<BalloonSquashAndStretchOnFall> registeredBalloon{"BalloonSquashAndStretchOnFall"};
const engine::Register<GiftSquashAndStretchOnFall> registeredGift{"GiftSquashAndStretchOnFall"};

constexpr float PictureHeight = 1.21f;
// Up to this landing speed, pieces bounce with minimum strength.
constexpr float MinCrashSpeed = 12;
// `JumpEffect`, `MinumumBaseJump`: greatest and smallest height of the hop. The harder a piece lands, the
// more it is squashed: the strength, from 0 to 1, is divided by `CrashEffectForElastic`.
constexpr float JumpEffect = 0.2f, MinumumBaseJump = 0.025f, CrashEffectForElastic = 40;

}  // namespace

void SquashAndStrechOnFall::Squash(engine::Sequence& sequence, float yScale, float seconds, float jump,
                                   Ease ease) {
  sequence.Append(engine::ScaleTo(Host(), {1 / yScale, yScale, 1}, seconds).SetEase(ease));
  sequence.Join(engine::MoveToY(Host(), (yScale - 1) * PictureHeight * 0.5f + jump, seconds).SetEase(ease));
}

void SquashAndStrechOnFall::OnDisabled() {
  _fallDeformAnimation.Kill();
  Host().SetScale(1.0f);
  Host().SetPosition(engine::Vec2(Host().Position().x, 0));
}

void SquashAndStrechOnFall::StartFall() {
  _fallDeformAnimation.Kill();
  engine::Sequence stretch;
  Squash(stretch, 1.025f, 0.1f, 0, Ease::Linear);
  _fallDeformAnimation = stretch.SetOwner(*this);
}

void SquashAndStrechOnFall::EndFall(float crashSpeed) {
  _fallDeformAnimation.Kill();
  engine::Sequence hit;
  DoHitAnimations(hit, crashSpeed);
  _fallDeformAnimation = hit.SetOwner(*this);
}

// Squashes the piece for a moment, then makes it hop. Both get stronger with the landing speed.
void SquashAndStrechOnFall::DoHitAnimations(engine::Sequence& sequence, float crashSpeed) {
  const float strength =
      std::clamp((crashSpeed - MinCrashSpeed) / (FallAnimation::MaxCrashSpeed - MinCrashSpeed), 0.0f, 1.0f);
  const float squashedHeight = 0.98f - strength / CrashEffectForElastic;
  Squash(sequence, squashedHeight, 0.01f, 0, Ease::OutQuad);
  Squash(sequence, 1, 0.03f, 0, Ease::InQuad);
  const float jump = std::max(strength * JumpEffect, MinumumBaseJump);
  const float riseSeconds = std::sqrt(2 * jump / FallAnimation::Acceleration);  // as long as the fall back
  sequence.Append(engine::MoveToY(Host(), jump, riseSeconds).SetEase(Ease::OutQuad));
  sequence.Append(engine::MoveToY(Host(), 0, riseSeconds).SetEase(Ease::InQuad));
}

void BalloonSquashAndStretchOnFall::DoHitAnimations(engine::Sequence& sequence, float crashSpeed) {
  const bool wasHitFromAbove = crashSpeed < 0;
  if (wasHitFromAbove) {
    Squash(sequence, 0.97f, 0.04f, 0, Ease::OutQuad);
    Squash(sequence, 1.05f, 0.08f, 0, Ease::OutQuad);
    Squash(sequence, 1, 0.08f, 0, Ease::InQuad);
  } else {
    Squash(sequence, 0.97f, 0.06f, 0, Ease::OutQuad);
    Squash(sequence, 1.02f, 0.06f, 0, Ease::OutQuad);
    Squash(sequence, 1, 0.03f, 0, Ease::InQuad);
  }
}

void GiftSquashAndStretchOnFall::DoHitAnimations(engine::Sequence& sequence, float crashSpeed) {
  Squash(sequence, 1, 0.01f, 0, Ease::InQuad);
}

}  // namespace game
