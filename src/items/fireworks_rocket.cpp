#include "items/fireworks_rocket.h"

#include <algorithm>
#include <cmath>

#include "board/cell.h"
#include "board/fall_manager.h"
#include "board/tessary_grid.h"
#include "engine/animator.h"
#include "engine/effect.h"
#include "engine/fields.h"
#include "engine/guard.h"
#include "engine/loop.h"
#include "engine/visual_tweens.h"
#include "items/fireworks_controller.h"
#include "items/item_resources.h"
#include "items/item_resources_manager.h"
#include "shell/object_pool.h"

namespace game {
namespace {

using engine::Vec3;

const engine::Register<FireworksRocket> registered{"FireworksRocket"};

constexpr float AnimationSpeed = 10;  // units per second
constexpr float RocketWaitBeforeLaunch = 0.12f;
constexpr float RocketFinalScale = 1.15f;
constexpr float ShadowAlpha = 0.353f;
constexpr float FadeSeconds = 0.3f;  // time that the trail takes to disappear

// Indices in the resources of the fireworks.
constexpr size_t LaunchSound = 1, HitSound = 2, HitParticle = 2;

// Positions of the rockets in the tube. The middle one is in front.
struct RocketSlot {
  Vec3 Offset;
  float Scale, Angle, Brightness;
  int Order;
};
constexpr RocketSlot rocketSlots[] = {{{0, -0.1f, 0}, 1, 0, 1, 1605},
                                      {{-0.206f, -0.126f, 0}, 0.814f, 13.273f, 0.784f, 1604},
                                      {{0.206f, -0.126f, 0}, 0.814f, -13.273f, 0.784f, 1603}};

Vec3 BezierPoint(Vec3 from, Vec3 control1, Vec3 control2, Vec3 to, float t) {
  const float s = 1 - t;
  return s * s * s * from + 3 * s * s * t * control1 + 3 * s * t * t * control2 + t * t * t * to;
}

const ItemResources& Resources() { return *ItemResourcesManager::Find(ItemType::Fireworks); }

}  // namespace

void FireworksRocket::Describe(engine::Fields& fields) {
  fields("CurrentSpriteRenderer", CurrentSpriteRenderer);
  fields("Shadow", Shadow);
  fields("CurrentAnimator", CurrentAnimator);
  fields("TrailParticles", TrailParticles);
  fields("RocketTransform", RocketTransform);
  fields("RocketShadowTransform", RocketShadowTransform);
}

void FireworksRocket::Prepare(int position, float delay) {
  const RocketSlot& slot = rocketSlots[position];
  Host().SetPosition(Host().Position() + slot.Offset);
  Host().SetScale(slot.Scale);
  SetRocketAngle(slot.Angle);
  CurrentSpriteRenderer->SetEnabled(true);
  CurrentSpriteRenderer->Color = {slot.Brightness, slot.Brightness, slot.Brightness};
  CurrentSpriteRenderer->Host().Order = slot.Order;
  Shadow->Color.A = 0;
  StartRoutine(WaitAndLaunch(delay));
}

engine::Routine FireworksRocket::WaitAndLaunch(float delay) {
  const engine::Hold animation = FallManager::IncreaseStatAnimation();
  if (delay > 0) co_await engine::Seconds(delay);
  CurrentAnimator->Play("FireworksRocketLaunchAnimation");
  Resources().PlayAudio(LaunchSound);
  co_await engine::Seconds(RocketWaitBeforeLaunch);
  if (ChooseTarget()) {
    TakeOff();
    for (float seconds = 0; seconds < _arrivalTimes.back(); seconds += engine::StepSeconds) {
      UpdateFlight(seconds);
      co_await engine::NextFrame();
    }
    // Even if hitting the target fails, the rocket has to return to its pool.
    engine::RunGuarded("FireworksRocket", [this] { Land(); });
    co_await engine::Seconds(FadeSeconds);
  }
  ObjectPool::Current().Recycle(Host());
}

// --- Target ---

bool FireworksRocket::ChooseTarget() {
  Item* chosen = FireworksController::Instance()->GetRandomTargetItem();
  if (!chosen) return false;
  // Take the cell from the chosen piece, not from the target: a target inside a cage has no cell of its own.
  _targetCell = chosen->GetMasterCell() ? chosen->GetMasterCell() : chosen->CurrentCell();
  _targetItem = chosen->GetFireworksTarget();
  UpdateTarget();
  _endPosition = TargetPosition();
  PlanFlight(Host().WorldPosition(), _endPosition);
  return true;
}

void FireworksRocket::UpdateTarget() {
  if (_targetItem && _targetItem->ReCycled) _targetItem = nullptr;
  if (_targetItem && _targetItem->CurrentCell()) _targetCell = _targetItem->CurrentCell();
}

Vec3 FireworksRocket::TargetPosition() const {
  return _targetItem ? _targetItem->Host().WorldPosition() + _targetItem->GetFireworksPositionOffset()
                     : _targetCell->GetFrozenPosition();
}

// --- Flight ---

// Plans a path that first swings away from the target, then comes down on it from above.
void FireworksRocket::PlanFlight(Vec3 from, Vec3 to) {
  const float swing = std::abs(to.x - from.x) < 2 ? 3 : 2;
  const float side = from.x < to.x ? -swing : swing;
  const float top = std::max(from.y, to.y) + 5;
  const Vec3 control1(from.x + side, top, 0), control2(to.x - side, top, 0);
  _pathPoints[0] = from;
  std::array<float, PathSteps + 1> stepLengths{};
  float length = 0;
  for (size_t i = 1; i <= PathSteps; ++i) {
    _pathPoints[i] = BezierPoint(from, control1, control2, to, float(i) / PathSteps);
    stepLengths[i] = engine::Length(_pathPoints[i] - _pathPoints[i - 1]);
    length += stepLengths[i];
  }
  // The rocket flies the longer steps of the path a little faster than the shorter ones.
  const float meanLength = length / PathSteps;
  _arrivalTimes[0] = 0;
  for (size_t i = 1; i <= PathSteps; ++i)
    _arrivalTimes[i] = _arrivalTimes[i - 1] + engine::Lerp(stepLengths[i], meanLength, 0.4f) / AnimationSpeed;
}

void FireworksRocket::TakeOff() {
  TrailParticles->Play();
  engine::ScaleTo(Host(), RocketFinalScale, 0.1f);
  engine::ColorTo(*CurrentSpriteRenderer, engine::White, 0.1f);
  engine::FadeTo(*Shadow, ShadowAlpha, 0.1f).SetDelay(0.12f);
}

// Returns where the rocket is on its planned path, `seconds` after take-off.
Vec3 FireworksRocket::PlannedPosition(float seconds) const {
  const auto next = std::upper_bound(_arrivalTimes.begin() + 1, _arrivalTimes.end() - 1, seconds);
  const size_t i = size_t(next - _arrivalTimes.begin());
  const float part = (seconds - _arrivalTimes[i - 1]) / (_arrivalTimes[i] - _arrivalTimes[i - 1]);
  return engine::Lerp(_pathPoints[i - 1], _pathPoints[i], part);
}

void FireworksRocket::UpdateFlight(float seconds) {
  const float progress = seconds / _arrivalTimes.back();
  // If the target has moved, the path bends towards it.
  UpdateTarget();
  const Vec3 position = PlannedPosition(seconds) + (TargetPosition() - _endPosition) * progress;
  const Vec3 step = position - Host().WorldPosition();
  Host().SetWorldPosition(position);
  if (engine::Length(step) > 0.0001f) TurnTowards(std::atan2(step.y, step.x) / engine::DegreesToRadians - 90);
  RocketShadowTransform->SetPosition(Vec3(0, std::abs(progress - 0.5f) - 0.5f, 0));
}

// Turns halfway towards this angle in each frame, so that the rocket doesn't jerk when it leaves the tube.
void FireworksRocket::TurnTowards(float degrees) {
  const float angle = RocketTransform->Rotation().z;
  SetRocketAngle(angle + std::remainder(degrees - angle, 360.0f) / 2);
}

void FireworksRocket::SetRocketAngle(float degrees) {
  RocketTransform->SetAngle(degrees);
  RocketShadowTransform->SetAngle(degrees);
}

void FireworksRocket::Land() {
  UpdateTarget();
  CurrentSpriteRenderer->SetEnabled(false);
  Shadow->Color.A = 0;
  TrailParticles->Stop();
  Resources().PlayParticle(HitParticle, _targetCell->GetFrozenPosition());
  Resources().PlayAudio(HitSound);

  const auto hitCell = [this] {
    // If the target is gone, a duck or another piece that can't explode may have fallen into its cell.
    const Item* struck = _targetCell->GetHitTarget();
    if (struck && !struck->CanBeExplodedBySpecialItem()) return _targetCell->ShakeBubble();
    constexpr bool forceSameFrame = true;  // so that several rockets can hit a piece in the same frame
    _targetCell->CurrentGrid->ExplodeCell(&*_targetCell, nullptr, forceSameFrame);
  };
  if (_targetItem) {
    _targetItem->InformToBeExplodedBySpecialItem(nullptr, Direction::None);
    _targetItem->HitByFireworks();
    // A rocket knocks off two cans, so a CanToss gets a second hit.
    if (_targetItem->GetItemType() == ItemType::CanToss) hitCell();
  }
  hitCell();
}

}  // namespace game
