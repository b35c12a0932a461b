// The hammer that smashes one piece.
#include <algorithm>

#include "board/cell.h"
#include "board/fall_manager.h"
#include "board/level_builder.h"
#include "data/inventory_item_type.h"
#include "engine/animator.h"
#include "engine/effect.h"
#include "engine/fields.h"
#include "items/item.h"
#include "play/booster_manager.h"
#include "play/booster_use.h"
#include "play/shake_animation.h"
#include "shell/camera_helper.h"
#include "ui/audio_manager.h"

namespace game {
namespace {

class HammerBooster2D : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;

  // Moves the hammer in from `start`, strikes the target, and ends when the screen has stopped shaking. Calls
  // `cellExplode` when the hammer strikes.
  engine::Routine PlayIn(engine::Vec3 start, engine::Vec3 target, std::function<void()> cellExplode);
  // Moves the hammer back to `start`.
  void PlayOut(engine::Vec3 start);

  engine::Link<engine::Animator> HitAnimator;
  engine::Link<engine::Effect> ExplodeParticle;

 private:
  engine::Sequence Fly(engine::Vec3 start, engine::Vec3 target);

  engine::Tween _flight;
};

const engine::Register<HammerBooster2D> registered{"HammerBooster2D"};

// The hammer flies straight until it is this close to its target, then settles there with an elastic
// movement.
constexpr float SettleDistance = 0.6f, SettleSeconds = 1.4f;
constexpr float SecondsPerUnit = 0.35f * 0.125f;
constexpr float SwingOverlap = 1;   // the swing starts this long before the hammer has settled
constexpr float HitDelay = 0.733f;  // from the start of the swing
// The hammer leaves the screen at this distance from the point where it came in.
constexpr engine::Vec3 ExitOffset{1.23f, 0.74f, 0};

// Moves a point to the left if a wide window would show the hammer there.
engine::Vec3 OutsideScreen(engine::Vec3 point) {
  return {std::min(point.x, CameraHelper->Left.x - 1), point.y, point.z};
}

class HammerUse : public BoosterUse {
  bool Accepts(const Item& item) const override {
    return !item.IsSpecialItem() && item.BoosterHammerCanBeUsed();
  }
  engine::Routine Use(Target cell) override;
};

const RegisterBoosterUse<HammerUse> registeredUse{InventoryItemType::Hammer};

}  // namespace

void HammerBooster2D::Describe(engine::Fields& fields) {
  fields("HitAnimator", HitAnimator);
  fields("ExplodeParticle", ExplodeParticle);
}

engine::Routine HammerBooster2D::PlayIn(engine::Vec3 start, engine::Vec3 target,
                                        std::function<void()> cellExplode) {
  _flight.Kill();
  engine::Node& hammer = Host();
  hammer.SetWorldPosition(OutsideScreen(start));
  hammer.SetActive(true);
  AudioManager::Play(AudioTag::BoosterHammerEnter, PlayMode::Frame);
  const engine::Sequence flight = Fly(start, target);
  _flight = flight;
  co_await engine::Seconds(flight.Duration() - SwingOverlap);

  HitAnimator->Trigger("Hit");
  AudioManager::Play(AudioTag::BoosterHammerUse, PlayMode::Frame);
  co_await engine::Seconds(HitDelay);
  cellExplode();
  ExplodeParticle->Play();
  const auto& panels = LevelBuilder::Instance()->ShakePanels;  // above the board, the board, and below it
  if (panels.size() < 2) co_return;
  co_await ShakeAnimation::WaitFor(
      ShakeAnimation::Shake(*panels[1], 0.08f, 0.3f, 0.3f, ShakeAnimation::Direction::XY));
}

// Starts the flight from `start`, which is outside the board, to the target.
engine::Sequence HammerBooster2D::Fly(engine::Vec3 start, engine::Vec3 target) {
  const float distance = engine::Length(target - start);
  const engine::Vec3 nearTarget = target - (target - start) * (SettleDistance / distance);
  engine::Sequence flight(*this);
  flight.Append(engine::MoveToWorld(Host(), nearTarget, (distance - SettleDistance) * SecondsPerUnit)
                    .SetEase(engine::Ease::Linear));
  flight.Append(engine::MoveToWorld(Host(), target, SettleSeconds).SetEase(engine::Ease::OutElastic));
  return flight;
}

void HammerBooster2D::PlayOut(engine::Vec3 start) {
  AudioManager::Play(AudioTag::BoosterHammerExit, PlayMode::Frame);
  _flight.Kill();
  const engine::Vec3 end = OutsideScreen(start - ExitOffset);
  _flight = engine::MoveToWorld(Host(), end, 0.5f).SetEase(engine::Ease::InBack).OnComplete([this] {
    HitAnimator->Trigger("Idle");
    Host().SetActive(false);
  });
}

engine::Routine HammerUse::Use(Target cell) {
  if (!SpendOrCancel()) co_return;
  const engine::Hold fallBlocker = FallManager::IncreaseWaitingFallBlocker();
  co_await engine::NextFrame();
  HammerBooster2D& hammer = *ToolNode("Hammer").Get<HammerBooster2D>();
  co_await hammer.PlayIn(ToolNode("Start").WorldPosition(), cell->GetFrozenPosition(),
                         [self = engine::Ref<HammerUse>(*this), cell] {
                           if (self) self->HitCell(*cell, Direction::None, ExplodeReason::Hammer);
                         });
  co_await engine::Seconds(0.4f);
  hammer.PlayOut(ToolNode("Start").WorldPosition());
  _manager->SwitchToGamePlay();
  co_await engine::NextFrame();  // keeps `fallBlocker` for one more frame
}

}  // namespace game
