#include "play/hammer_booster_2d.h"

#include "board/level_builder.h"
#include "engine/animator.h"
#include "engine/effect.h"
#include "engine/fields.h"
#include "play/shake_animation.h"
#include "shell/audio_manager.h"

namespace game {
using engine::Vec3;

namespace {

const engine::Register<HammerBooster2D> registered{"HammerBooster2D"};

constexpr float BlowSeconds = 0.733f;  // from the start of the swing

}  // namespace

void HammerBooster2D::Describe(engine::Fields& fields) {
  fields("HitAnimator", HitAnimator);
  fields("ExplodeParticle", ExplodeParticle);
}

engine::Routine HammerBooster2D::PlayIn(Vec3 start, Vec3 target, std::function<void()> cellExplode) {
  _flight.Kill();
  engine::Node& hammer = Host();
  hammer.SetWorldPosition(start);
  hammer.SetActive(true);
  AudioManager::Play(AudioTag::BoosterHammerEnter, PlayMode::Frame);
  const float way = engine::Length(target - start);
  const Vec3 before = target - (target - start) * (0.6f / way);
  engine::Sequence flight(*this);
  flight.Append(
      engine::MoveToWorld(hammer, before, (way - 0.6f) * 0.35f * 0.125f).SetEase(engine::Ease::Linear));
  flight.Append(engine::MoveToWorld(hammer, target, 1.4f).SetEase(engine::Ease::OutElastic));
  _flight = flight;
  co_await engine::Seconds(flight.Duration() - 1);

  HitAnimator->Trigger("Hit");
  AudioManager::Play(AudioTag::BoosterHammerUse, PlayMode::Frame);
  co_await engine::Seconds(BlowSeconds);
  cellExplode();
  ExplodeParticle->Play();
  const auto& panels = LevelBuilder::Instance()->ShakePanels;
  if (panels.size() < 2) co_return;
  const engine::Ref<ShakeAnimation> shake =
      ShakeAnimation::Shake(*panels[1], 0.08f, 0.3f, 0.3f, ShakeAnimation::Direction::XY);
  co_await engine::Until([shake] { return !shake || shake->IsShakedCompleted; });
}

void HammerBooster2D::PlayOut(Vec3 start) {
  AudioManager::Play(AudioTag::BoosterHammerExit, PlayMode::Frame);
  _flight.Kill();
  _flight = engine::MoveToWorld(Host(), start - Vec3(1.23f, 0.74f, 0), 0.5f)
                .SetEase(engine::Ease::InBack)
                .OnComplete([this] {
                  HitAnimator->Trigger("Idle");
                  Host().SetActive(false);
                });
}

}  // namespace game
