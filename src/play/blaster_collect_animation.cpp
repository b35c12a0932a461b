#include "play/blaster_collect_animation.h"

#include "board/cell.h"
#include "engine/fields.h"
#include "engine/visual_tweens.h"
#include "items/collector_item.h"
#include "play/blaster_collect_manager.h"
#include "shell/object_pool.h"
#include "ui/shared_image_library.h"

namespace game {
namespace {

using engine::Ease;
using engine::Length;
using engine::Lerp;
using engine::Sequence;
using engine::Vec3;

const engine::Register<BlasterCollectAnimation> registered{"BlasterCollectAnimation"};

constexpr float ColumnDelay = 0.04f;  // seconds from one column to the next
constexpr float CubeDelay = 0.1f;     // seconds between cubes that take off one by one
constexpr float DropDistance = 2.2f;  // distance that the lowest cube drops
constexpr float FrontDelay = 0.05f;   // until cubes are drawn in front of the board, also if they still wait
constexpr float Speed = 13, ShortFlightSpeed = 11, ShortFlightDistance = 3;
// Place of the curve's control point on the way to the collector: 0 at the start, 1 at the collector.
constexpr float ControlPointPart = 0.2f;
constexpr int CurveSteps = 20;
constexpr int FrontOrderOffset = 1600, OneByOneOrder = 2000, OrderPerRow = 100;
constexpr float ArrivalScale = 0.8f, ShadowAlpha = 55 / 255.0f;

// A quadratic curve in the plane of the board, divided into straight segments.
class Curve {
 public:
  Curve(Vec3 from, Vec3 middle, Vec3 to) {
    _points[0] = from;
    for (size_t i = 1; i < _points.size(); ++i) {
      const float t = float(i) / CurveSteps;
      _points[i] = Lerp(Lerp(from, middle, t), Lerp(middle, to, t), t);
      _distances[i] = _distances[i - 1] + Length(_points[i] - _points[i - 1]);
    }
  }
  float TotalLength() const { return _distances.back(); }
  Vec3 PointAt(float distance) const {
    const auto next =
        std::upper_bound(_distances.begin() + 1, _distances.end() - 1, distance) - _distances.begin();
    const float before = _distances[next - 1], step = _distances[next] - before;
    return Lerp(_points[next - 1], _points[next], step > 0 ? (distance - before) / step : 1);
  }

 private:
  std::array<Vec3, CurveSteps + 1> _points;
  std::array<float, CurveSteps + 1>
      _distances{};  // distances along the curve from the first point to each point
};

}  // namespace

void BlasterCollectAnimation::Describe(engine::Fields& fields) {
  fields("CurrentSpriteRenderer", CurrentSpriteRenderer);
  fields("ShadowSpriteRenderer", ShadowSpriteRenderer);
  fields("Container", Container);
}

void BlasterCollectAnimation::StartAnimation(ItemType itemType, Vec3 start, CollectorItem& collector,
                                             Cell* referenceCell, bool isSpecialItem, Sorting oldSorting) {
  _collector = collector;
  _takesOffOneByOne = isSpecialItem;
  ReferencedCell = referenceCell;
  TargetPosition = collector.CollectTarget->WorldPosition();
  ShadowSpriteRenderer->Color.A = 0;
  CurrentSpriteRenderer->Picture = SharedImageLibrary::GetGoalSpriteByItemType(itemType);
  oldSorting.ApplyTo(CurrentSpriteRenderer->Host());
  Container->SetWorldPosition(start);
  Container->SetScale(1);
  collector.StartCollectingItem();
  BlasterCollectManager::Instance()->Register(*this, collector.CollectorId);
}

void BlasterCollectAnimation::PlayAnimation(QueuePosition queuePosition) {
  _sequence = _takesOffOneByOne ? FlyOneByOne(queuePosition) : DropAndFly(queuePosition);
  _sequence.SetOwner(*this).OnComplete([this] { Arrive(); });
}

// Returns the flight animation of a cube that has exploded in its cell. The cube drops straight down before
// it flies to the collector. The columns start one after another, and higher cubes drop further.
Sequence BlasterCollectAnimation::DropAndFly(QueuePosition queuePosition) {
  // Counted from the column that takes off first, and from the lowest cube.
  const int column = queuePosition.XDelay, row = queuePosition.YDelay;
  const float start = float(column) * ColumnDelay;
  const float drop = float(row) + DropDistance, dropSeconds = drop / Speed;
  const Vec3 below = Container->WorldPosition() - Vec3(0, drop, 0);
  const bool isShort = Length(TargetPosition - below) < ShortFlightDistance;

  Sequence flight;
  flight.Insert(start, engine::MoveToWorld(*Container, below, dropSeconds).SetEase(Ease::Linear));
  flight.InsertCallback(FrontDelay, [this, row] { BringToFront(row); });
  ShowShadow(flight, start);
  AppendCurve(flight, start + dropSeconds, below, 0.5f, isShort ? ShortFlightSpeed : Speed);
  return flight;
}

// Draws the cube in front of the board, and its shadow behind all cubes of its group. `row`: height above the
// lowest of these cubes.
void BlasterCollectAnimation::BringToFront(int row) {
  const Sorting front = Sorting::Of(CurrentSpriteRenderer->Host()).Above(FrontOrderOffset);
  front.ApplyTo(CurrentSpriteRenderer->Host());
  front.Above(-row * OrderPerRow - 1).ApplyTo(ShadowSpriteRenderer->Host());
}

// Returns the flight animation of a cube that flies on to the collector after its group has created a special
// item. Such cubes take off one by one, the one with the highest OrderNo first.
Sequence BlasterCollectAnimation::FlyOneByOne(QueuePosition queuePosition) {
  const Sorting sorting{engine::Layer::Mechanics, OneByOneOrder};
  sorting.Above(queuePosition.OrderNo).ApplyTo(CurrentSpriteRenderer->Host());
  sorting.ApplyTo(ShadowSpriteRenderer->Host());
  const float start = float(queuePosition.TotalCount - queuePosition.OrderNo - 1) * CubeDelay;
  Sequence flight;
  ShowShadow(flight, start);
  AppendCurve(flight, start, Container->WorldPosition(), 1, Speed);
  return flight;
}

void BlasterCollectAnimation::ShowShadow(Sequence& flight, float start) {
  flight.Insert(start, engine::FadeTo(*ShadowSpriteRenderer, ShadowAlpha, 0.1f).SetEase(Ease::Linear));
}

// Adds the movement from `from` to the collector, at constant speed on a curve that dips at the beginning.
// `dip`: how far the curve bends down, relative to the distance to the collector.
void BlasterCollectAnimation::AppendCurve(Sequence& flight, float start, Vec3 from, float dip, float speed) {
  const Vec3 way = TargetPosition - from;
  const Vec3 control = from + ControlPointPart * way - Vec3(0, dip * Length(way), 0);
  const Curve curve(from, control, TargetPosition);
  const float seconds = curve.TotalLength() / speed;
  const auto begin = [] { return 0.0f; };
  const auto follow = [this, curve](float passed) { Container->SetWorldPosition(curve.PointAt(passed)); };
  flight.Insert(
      start, engine::Animate(&*Container, begin, follow, curve.TotalLength(), seconds).SetEase(Ease::Linear));
  flight.Insert(start, engine::ScaleTo(*Container, ArrivalScale, seconds).SetEase(Ease::InQuad));
}

void BlasterCollectAnimation::Arrive() {
  const engine::Ref<CollectorItem> collector = _collector;
  ObjectPool::Current().Recycle(Host());
  if (collector) collector->OnItemCollectCompleted();
}

}  // namespace game
