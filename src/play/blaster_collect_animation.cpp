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
constexpr float Speed = 13, ShortFlightSpeed = 11, ShortFlightDistance = 3;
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

void BlasterCollectAnimation::StartAnimation(ItemType itemType, Vec3 start, CollectorItem& master,
                                             Cell* referenceCell, bool isSpecialItem, Sorting oldSorting) {
  _master = master;
  _isSpecialItem = isSpecialItem;
  ReferencedCell = referenceCell;
  TargetPosition = master.CollectTarget->WorldPosition();
  ShadowSpriteRenderer->Color.A = 0;
  CurrentSpriteRenderer->Picture = SharedImageLibrary::GetGoalSpriteByItemType(itemType);
  oldSorting.ApplyTo(CurrentSpriteRenderer->Host());
  Container->SetWorldPosition(start);
  Container->SetScale(1);
  master.StartCollectingItem();
  BlasterCollectManager::Instance()->Register(*this, master.CollectorId);
}

void BlasterCollectAnimation::PlayAnimation(QueuePosition queuePosition) {
  _sequence = _isSpecialItem ? FlyOneByOne(queuePosition) : DropAndFly(queuePosition);
  _sequence.SetOwner(*this).OnComplete([this] { Arrive(); });
}

Sequence BlasterCollectAnimation::DropAndFly(QueuePosition queuePosition) {
  const float start = float(queuePosition.XDelay) * ColumnDelay,
              drop = float(queuePosition.YDelay) + DropDistance;
  const Vec3 from = Container->WorldPosition(), below = from - Vec3(0, drop, 0);
  const float distance = Length(TargetPosition - below);

  Sequence flight;
  flight.Insert(start, engine::MoveToWorld(*Container, below, drop / Speed).SetEase(Ease::Linear));
  flight.InsertCallback(0.05f, [this, queuePosition] {
    const Sorting lifted = Sorting::Of(CurrentSpriteRenderer->Host()).Above(FrontOrderOffset);
    lifted.ApplyTo(CurrentSpriteRenderer->Host());
    lifted.Above(-queuePosition.YDelay * OrderPerRow - 1).ApplyTo(ShadowSpriteRenderer->Host());
  });
  ShowShadow(flight, start);
  AppendCurve(flight, start + drop / Speed, below, 0.5f,
              distance < ShortFlightDistance ? ShortFlightSpeed : Speed);
  return flight;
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
  const Vec3 distance = TargetPosition - from;
  const Curve curve(from, from + 0.2f * distance - Vec3(0, dip * Length(distance), 0), TargetPosition);
  const float seconds = curve.TotalLength() / speed;
  const auto begin = [] { return 0.0f; };
  const auto follow = [this, curve](float passed) { Container->SetWorldPosition(curve.PointAt(passed)); };
  flight.Insert(
      start, engine::Animate(&*Container, begin, follow, curve.TotalLength(), seconds).SetEase(Ease::Linear));
  flight.Insert(start, engine::ScaleTo(*Container, ArrivalScale, seconds).SetEase(Ease::InQuad));
}

void BlasterCollectAnimation::Arrive() {
  const engine::Ref<CollectorItem> master = _master;
  ObjectPool::Current().Recycle(Host());
  if (master) master->OnItemCollectCompleted();
}

}  // namespace game
