#include "items/balloon_generator_item.h"

#include "board/cell.h"
#include "board/item_description.h"
#include "engine/animator.h"
#include "engine/effect.h"
#include "engine/fields.h"
#include "engine/sprite.h"
#include "items/bubble_animation.h"
#include "items/item_resources.h"
#include "levels/item_catalogue.h"
#include "shell/object_pool.h"

namespace game {
using engine::Ease;
using engine::Vec3;

namespace {

const engine::Register<BalloonGeneratorItem> registered{"BalloonGeneratorItem"};
const engine::Register<BalloonGeneratorThrowAnimation> registeredThrow{"BalloonGeneratorThrowAnimation"};

constexpr float TrunkX = 0.15f, TrunkY = 0.08f;  // tip of the trunk, from the centre of the cell
constexpr float RiseX = 1.5f, RiseY = 1.5f;      // from the trunk to the highest point beside the elephant
constexpr float RiseSeconds = 0.25f, GrowSeconds = 0.4f;
constexpr float RiseDelay = 0.07f, ShowDelay = 0.2f, FlightDelay = 0.32f;
constexpr float Speed = 8.5f;  // units per second
constexpr float ShadowDistance = 0.6f;
constexpr size_t BreathSound = 0, SqueakSound = 1;

// Returns the approximate length of a quadratic Bézier curve.
float MeasureCurve(Vec3 from, Vec3 control, Vec3 to) {
  constexpr int steps = 50;
  float length = 0;
  for (int i = 1; i <= steps; ++i)
    length += engine::Length(BubbleAnimation::GetBezierPosition(from, control, to, float(i) / steps) -
                             BubbleAnimation::GetBezierPosition(from, control, to, float(i - 1) / steps));
  return length;
}

}  // namespace

// --- Balloon generator (an elephant) ---

void BalloonGeneratorItem::Describe(engine::Fields& fields) {
  GeneratorBasedItem::Describe(fields);
  fields("CurrentAnimator", CurrentAnimator);
  fields("Container", Container);
}

void BalloonGeneratorItem::Configure(const ItemDescription& description) {
  _facesLeft = VariantOf(ItemType::BalloonGenerator, description.TiledEditorId) == 1;
  Container->SetScale({_facesLeft ? -1.0f : 1.0f, 1, 1});
}

// Draws the generator in front of nearly all other pieces, and in front of generators in higher rows.
void BalloonGeneratorItem::ChangeSorting(Sorting sorting) {
  const Cell* cell = CurrentCell();
  const int x = cell ? cell->X : 0, y = cell ? cell->Y : 0;
  Sorting{sorting.LayerId, 20 * (8 - y) + 1200 + (_facesLeft ? x : 10 - x)}.ApplyTo(*Container);
}

void BalloonGeneratorItem::PlayThrowAnimation(Cell& target) {
  _isPlayingThrowAnimation = true;
  PlayAudio(BreathSound);
  CurrentAnimator->Play("BalloonGeneratorThrow");
  PlayAudio(SqueakSound);
  const auto onArrived = [this](Cell& reached) {  // generators never leave the board, so `this` still exists
    PlayAudio(SqueakSound);
    return OnThrowAnimationComplete(reached);
  };
  engine::Node& flight = ObjectPool::Current().Spawn(*Resources->Animators[0], {0, 0, 0}, Host().Parent());
  flight.Get<BalloonGeneratorThrowAnimation>()->Prepare(CurrentCell()->GetFrozenPosition(), target,
                                                        _facesLeft, onArrived);
  engine::CallLater(*this, 1, [this] { _isPlayingThrowAnimation = false; });
}

// Sends the elephant to sleep. If a wall hides the elephant, UpdateView shows it asleep when the wall
// disappears.
void BalloonGeneratorItem::Sleep() {
  if (!std::exchange(_isSleeping, true) && Host().Active()) StartRoutine(FallAsleep());
}

// Waits until a throw in progress has ended, then plays the sleep clip.
engine::Routine BalloonGeneratorItem::FallAsleep() {
  co_await engine::NextFrame();
  co_await engine::Until([this] { return !_isPlayingThrowAnimation; });
  PlayAudio(SqueakSound);
  CurrentAnimator->Play("BalloonGeneratorSleep");
}

void BalloonGeneratorItem::UpdateView() {
  if (_isSleeping) CurrentAnimator->Play("BalloonGeneratorSleep", 1);
}

// --- Thrown balloon ---

void BalloonGeneratorThrowAnimation::Describe(engine::Fields& fields) {
  fields("Container", Container);
  fields("BalloonParentTransform", BalloonParentTransform);
  fields("BalloonTransform", BalloonTransform);
  fields("CurrentSpriteRenderer", CurrentSpriteRenderer);
  fields("TailSpriteRenderer", TailSpriteRenderer);
  fields("ShadowSprite", ShadowSprite);
  fields("TrailParticle", TrailParticle);
}

void BalloonGeneratorThrowAnimation::Reset() {
  for (engine::Node* part : {&*Container, &*BalloonParentTransform, &*BalloonTransform})
    engine::KillTweens(*part);
  Container->SetScale(0);
  Container->SetAngle(0);
  BalloonTransform->SetScale(1);
  CurrentSpriteRenderer->SetEnabled(true);
  TailSpriteRenderer->SetEnabled(false);
  ShadowSprite->SetEnabled(false);
}

void BalloonGeneratorThrowAnimation::Prepare(Vec3 from, Cell& target, bool toLeft,
                                             ArrivedCallback onArrived) {
  Reset();
  _onArrived = std::move(onArrived);
  const float side = toLeft ? -1 : 1;
  const Vec3 start = from + Vec3(side * TrunkX, TrunkY, 0), top = start + Vec3(side * RiseX, RiseY, 0);
  Container->SetWorldPosition(start);
  _lastPosition = start;

  engine::Sequence flight(*this);
  flight.InsertCallback(RiseDelay, [this, top] { Rise(top); });
  flight.InsertCallback(ShowDelay, [this] {
    ShadowSprite->SetEnabled(true);
    TailSpriteRenderer->SetEnabled(true);
    TrailParticle->Play();
  });
  flight.Insert(FlightDelay, MoveAlongCurve(top, target.GetFrozenPosition()));
  StartFlight(flight, target);
}

engine::Tween BalloonGeneratorThrowAnimation::MoveAlongCurve(Vec3 from, Vec3 to) {
  // The control point lies to one side of the straight line, so that the balloon flies in an arc.
  const Vec3 forward = (to - from) * 0.3f;
  const Vec3 sideways = Vec3(-forward.y, forward.x, 0) * (forward.y > 0 ? -2.0f : 2.0f);
  const Vec3 control = from + forward + sideways;
  const auto fly = [=, this](float t) {
    Container->SetWorldPosition(BubbleAnimation::GetBezierPosition(from, control, to, t));
  };
  const auto start = [] { return 0.0f; };
  const float seconds = MeasureCurve(from, control, to) / Speed;
  return engine::Animate(this, start, fly, 1, seconds).SetEase(Ease::Linear);
}

void BalloonGeneratorThrowAnimation::StartFlight(engine::Sequence flight, Cell& target) {
  flight.OnUpdate([this] { UpdateTilt(); });
  flight.OnComplete([this, cell = engine::Ref<Cell>(target)] { Arrive(cell.Get()); });
}

// Lands in the cell, or flies on to another one if the cell is no longer suitable.
void BalloonGeneratorThrowAnimation::Arrive(Cell* target) {
  Cell* next = target ? _onArrived(*target) : nullptr;
  if (next) {
    engine::Sequence flight(*this);
    flight.Append(MoveAlongCurve(Container->WorldPosition(), next->GetFrozenPosition()));
    return StartFlight(flight, *next);
  }
  TrailParticle->Stop();
  for (auto& part : {CurrentSpriteRenderer, TailSpriteRenderer, ShadowSprite}) part->SetEnabled(false);
  StartRoutine(KillMe());  // returns the balloon to its pool when the trail has faded
}

void BalloonGeneratorThrowAnimation::Rise(Vec3 top) {
  engine::ScaleTo(*Container, 1, GrowSeconds);
  engine::MoveToWorld(*Container, top, RiseSeconds).SetEase(Ease::Linear);
  engine::Sequence squash(*this);
  squash.Append(engine::ScaleToX(*BalloonTransform, 0.9f, 0.1f)).AppendInterval(0.1f);
  squash.Append(engine::ScaleTo(*BalloonTransform, {1.1f, 0.9f, 1}, 0.1f)).AppendInterval(0.2f);
  squash.Append(engine::ScaleTo(*BalloonTransform, 1, 0.2f));
}

// Tilts the balloon in the direction of flight and keeps the shadow below it.
void BalloonGeneratorThrowAnimation::UpdateTilt() {
  const Vec3 position = Container->WorldPosition();
  const Vec3 step = position - _lastPosition;
  _lastPosition = position;
  if (engine::Length(step) > 0.001f) {
    const float tilt = glm::degrees(std::atan2(step.y, step.x)) - 90, angle = Container->Rotation().z;
    // The remainder is the shorter way to the new tilt, from −180 to 180 degrees. The balloon turns most of
    // the way at once, so that its tail points back along the path.
    Container->SetAngle(angle + std::remainder(tilt - angle, 360.0f) * 0.8f);
  }
  ShadowSprite->Host().SetWorldPosition(position - Vec3(0, ShadowDistance, 0));
}

engine::Routine BalloonGeneratorThrowAnimation::KillMe() {
  co_await engine::Seconds(1);
  ObjectPool::Current().Recycle(Host());
}

}  // namespace game
