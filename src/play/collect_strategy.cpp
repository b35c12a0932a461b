#include "play/collect_strategy.h"

#include <algorithm>
#include <cmath>

#include "board/level.h"
#include "engine/animator.h"
#include "engine/node.h"
#include "engine/random.h"
#include "engine/sprite.h"
#include "engine/tween.h"
#include "items/bird_house_item.h"
#include "items/item_resources.h"
#include "items/item_resources_manager.h"
#include "play/collect_animation.h"

namespace game {
namespace {

using engine::Ease;
using engine::Length;
using engine::Lerp;
using engine::Node;
using engine::RotateTo;
using engine::ScaleTo;
using engine::Sequence;
using engine::Vec3;

// Duration of a flight, in seconds per unit of distance. Pieces that jump off the board fly more slowly.
constexpr float DefaultSecondsPerUnit = 0.045f, JumperSecondsPerUnit = 0.055f;
constexpr float ColumnDelay = 0.035f;
// Carrots and penguins first hop up. The whole hop would take HopSeconds, but they already fly off to their
// goal at TakeOffTime.
constexpr float HopSeconds = 1.5f, TakeOffTime = 0.65f;
constexpr float ElasticAmplitude = 0.8f;
constexpr float ArrivalAngle = 1;  // birds and penguins arrive almost upright

// Indices of sounds in the resources of the pieces.
constexpr size_t BirdThrowSound = 0, PenguinCollectSound = 3;
constexpr size_t UfoFlySound = 1, UfoHitSound = 2, UfoLandSound = 3;

// Returns the height, in rows, above the lowest piece that was collected in the same column.
float RowOf(const CollectAnimation& piece) { return float(piece.YDelay); }

// Returns the sideways offset of the curve's middle. It is never 0, so every piece flies in an arc.
float SideOffset(Vec3 from, Vec3 target) {
  const float offset = (from.x - target.x) * 0.25f;
  return offset < 0 ? std::min(offset, -0.6f) : std::max(offset, 0.6f);
}

// Sets a curve from `from` to the goal. The curve bends towards a point `dip` below `from` and off to one
// side.
void SetCurve(CollectAnimation& piece, Vec3 from, float dip, float secondsPerUnit) {
  piece.MiddlePoint = from - Vec3(SideOffset(from, piece.TargetPosition), dip, 0);
  piece.CurveDuration =
      (Length(from - piece.MiddlePoint) + Length(piece.TargetPosition - piece.MiddlePoint)) * secondsPerUnit;
}

float WithRandomSign(float degrees) {
  return engine::Random::Visuals().Range(0, 10) < 6 ? degrees : -degrees;
}

void PlayAudio(ItemType type, size_t index) {
  if (const ItemResources* resources = ItemResourcesManager::Find(type)) resources->PlayAudio(index);
}

// Flight of cubes and most other pieces: first straight down, then along a curve to the goal. The columns
// start one after another.
class DefaultCollectStrategy : public ICollectStrategy {
 public:
  void StartAnimation(CollectAnimation& piece) const override {
    constexpr float minDrop = 1.8f, secondsPerUnit = 0.075f;
    Node& node = piece.Host();
    const float drop = RowOf(piece) + minDrop, dropSeconds = drop * secondsPerUnit;
    const Vec3 bottom = node.WorldPosition() - Vec3(0, drop, 0);
    SetCurve(piece, bottom, RowOf(piece) + 0.5f, DefaultSecondsPerUnit);

    Sequence flight(node);
    flight.SetDelay(float(piece.XDelay) * ColumnDelay);
    flight.Append(MoveToWorld(node, bottom, dropSeconds).SetEase(Ease::Linear));
    flight.Join(ScaleTo(node, piece.GoalImageScale, dropSeconds + piece.CurveDuration).SetEase(Ease::Linear));
    flight.InsertCallback(dropSeconds, [&piece] { piece.DownAnimationEnded(); });
    flight.OnComplete([&piece] { piece.MoveCompleted(); });
  }
  void MoveCompleted(CollectAnimation& piece) const override {
    piece.CurrentLevel->DecreaseGoal(piece.GoalType, true);
    piece.DoRecycle();
  }
};

// Ducks grow and then shrink during their flight, as if they flew towards the viewer and away again.
class DuckCollectStrategy : public DefaultCollectStrategy {
 public:
  void StartAnimation(CollectAnimation& piece) const override {
    Node& node = piece.Host();
    SetCurve(piece, node.WorldPosition(), RowOf(piece) + 0.5f, DefaultSecondsPerUnit);
    piece.DownAnimationEnded();  // starts the curve at once, because ducks don't drop first
    const float seconds = piece.CurveDuration, scale = piece.GoalImageScale;
    Sequence pulse(node);
    pulse.Append(ScaleTo(node, scale * 3.3334f, seconds * 0.4f).SetEase(Ease::OutQuad));
    pulse.AppendInterval(seconds * 0.2f);
    pulse.Append(ScaleTo(node, scale, seconds * 0.4f).SetEase(Ease::InQuad));
    pulse.OnComplete([&piece] { piece.MoveCompleted(); });
  }
};

// Carrots pop out of the hat and spin.
class CarrotCollectStrategy : public ICollectStrategy {
 public:
  void StartAnimation(CollectAnimation& piece) const override {
    Node& node = piece.Host();
    const Vec3 start = node.WorldPosition();
    piece.UpdateSortingAfterDownAnimation();
    SetCurve(piece, start, RowOf(piece) + 0.5f, JumperSecondsPerUnit);

    const auto tilt = float(engine::Random::Visuals().Range(0, 90));
    node.SetWorldPosition(start + Vec3(0, 0.7f, 0));
    node.SetScale(0.48f);
    node.SetAngle(tilt);
    engine::Tween hop = MoveToWorld(node, start + Vec3(0, 3, 0), HopSeconds);
    hop.SetEase(Ease::OutElastic, ElasticAmplitude);
    RotateTo(node, WithRandomSign(360), 0.4f).SetRelative().SetEase(Ease::OutSine);

    Sequence flight(node);
    flight.Append(ScaleTo(node, 0.8f, 0.15f));
    flight.Insert(0.6f, RotateTo(node, -tilt, piece.CurveDuration).SetRelative());  // turns upright
    flight.InsertCallback(TakeOffTime, [&piece, hop]() mutable {
      hop.Kill();
      piece.StartCurve(Ease::OutSine);
    });
    flight.OnComplete([&piece] { piece.MoveCompleted(); });
  }
  // Hides the carrot at the goal. The carrot returns to its pool half a second later, so that its particle
  // effect can end.
  void MoveCompleted(CollectAnimation& piece) const override {
    piece.CurrentLevel->DecreaseGoal(piece.GoalType, true);
    if (piece.CollectSpriteRenderer) piece.CollectSpriteRenderer->SetEnabled(false);
    engine::CallLater(piece, 0.5f, [&piece] { piece.DoRecycle(); });
  }
};

// Birds drop out of their house, hover and fly off.
class BirdCollectStrategy : public DefaultCollectStrategy {
 public:
  void StartAnimation(CollectAnimation& piece) const override {
    Node& node = piece.Host();
    const Vec3 start = node.WorldPosition();
    const bool areEnoughFlying = piece.CurrentLevel->IsGoalCompleted(ItemType::Bird);
    if (areEnoughFlying) BirdHouseItem::ClearAllBirdHouses();
    piece.UpdateSortingAfterDownAnimation();
    PlayAudio(ItemType::BirdHouse, BirdThrowSound);
    SetCurve(piece, start, 2 - 0.5f * RowOf(piece), JumperSecondsPerUnit * 0.7f);

    engine::Tween drop = DropOutOfHouse(node, start);
    constexpr float growSeconds = 0.2f, hoverSeconds = 0.45f;
    const float curveSeconds = piece.CurveDuration;
    Sequence flight(node);
    flight.Append(ScaleTo(node, 1.1f, growSeconds));
    flight.Join(RotateTo(node, WithRandomSign(8), growSeconds).SetEase(Ease::OutBack));
    flight.AppendInterval(hoverSeconds);
    flight.AppendCallback([&piece, drop]() mutable {
      drop.Kill();
      piece.StartCurve(Ease::Linear);
    });
    flight.Append(RotateTo(node, ArrivalAngle, curveSeconds * 0.8f).SetEase(Ease::InQuad));
    flight.Append(ScaleTo(node, 0.8f, curveSeconds * 0.2f).SetEase(Ease::Linear));
    flight.InsertCallback(0.1f, [start] {
      if (const ItemResources* house = ItemResourcesManager::Find(ItemType::BirdHouse))
        house->PlayParticle(0, start);
    });
    flight.OnComplete([&piece] { piece.MoveCompleted(); });
  }

 private:
  static engine::Tween DropOutOfHouse(Node& bird, Vec3 start) {
    bird.SetScale(0.4f);
    bird.SetWorldPosition(start - Vec3(0, 0.1f, 0));
    const float distance = 0.35f + Lerp(0.5f, 1.3f, engine::Random::Visuals().Value());
    engine::Tween drop = MoveToWorld(bird, start - Vec3(0, distance, 0), 1.35f);
    drop.SetDelay(0.03f).SetEase(Ease::OutElastic, ElasticAmplitude);
    return drop;
  }
};

// Penguins hop up and dive towards the goal.
class PenguinCollectStrategy : public DefaultCollectStrategy {
 public:
  void StartAnimation(CollectAnimation& piece) const override {
    Node& node = piece.Host();
    const Vec3 start = node.WorldPosition();
    BringToFront(piece, start.y);
    PlayAudio(ItemType::Penguin, PenguinCollectSound);
    SetCurve(piece, start, 2 - 0.5f * RowOf(piece), JumperSecondsPerUnit);

    node.SetScale(0.8f);
    engine::Tween hop = MoveToWorld(node, start + Vec3(0, 1, 0), HopSeconds);
    hop.SetEase(Ease::OutElastic, ElasticAmplitude);

    constexpr float growSeconds = 0.2f, hoverSeconds = 0.5f;
    const float curveSeconds = piece.CurveDuration;
    const float tilt = piece.TargetPosition.x < start.x ? -8.0f : 8.0f;
    Sequence flight(node);
    flight.Append(ScaleTo(node, 1.3f, growSeconds));
    flight.Join(RotateTo(node, tilt, growSeconds).SetEase(Ease::OutBack));
    flight.AppendInterval(hoverSeconds);
    flight.Append(ScaleTo(node, 1, curveSeconds * 0.85f).SetEase(Ease::InQuad));
    flight.Append(ScaleTo(node, 0.8f, curveSeconds * 0.05f).SetEase(Ease::OutQuad));
    flight.Insert(TakeOffTime, RotateTo(node, ArrivalAngle, curveSeconds).SetEase(Ease::InQuad));
    flight.InsertCallback(TakeOffTime, [&piece, hop]() mutable {
      hop.Kill();
      piece.StartCurve(Ease::InSine);
    });
    flight.OnComplete([&piece] { piece.MoveCompleted(); });
  }

 private:
  // Draws the penguin in front of the board, and behind penguins that start further down.
  static void BringToFront(CollectAnimation& penguin, float startY) {
    penguin.UpdateSortingAfterDownAnimation();
    if (penguin.ShadowSortingGroup) Sorting{engine::Layer::UI, 1}.ApplyTo(*penguin.ShadowSortingGroup);
    if (penguin.SortingGroup) penguin.SortingGroup->Order = 50 - int(startY * 10);
  }
};

// UFOs wait a moment before they take off, and disappear when they reach the goal.
class UfoCollectStrategy : public ICollectStrategy {
 public:
  void StartAnimation(CollectAnimation& piece) const override {
    constexpr float minDelay = 0.35f, delayPerCell = 0.1f, secondsUntilRecycled = 0.7f;
    Node& node = piece.Host();
    if (piece.CollectAnimator) piece.CollectAnimator->Speed = 2;
    SetCurve(piece, node.WorldPosition(), 6 - 0.5f * RowOf(piece), JumperSecondsPerUnit * 0.7f);
    PlayAudio(ItemType::Ufo, UfoHitSound);

    const float takeOff = minDelay + float(piece.XDelay + piece.YDelay) * delayPerCell;
    const float seconds = piece.CurveDuration, arrival = takeOff + seconds;
    Sequence flight(node);
    flight.InsertCallback(minDelay, [] { PlayAudio(ItemType::Ufo, UfoFlySound); });
    if (Node* turning = piece.AnimationTransform.Get())
      flight.Insert(minDelay, RotateTo(*turning, 45, seconds).SetRelative().SetEase(Ease::Linear));
    flight.InsertCallback(takeOff, [&piece] {
      piece.FallBlocker.Release();
      piece.StartCurve(Ease::InQuad);
    });
    flight.Insert(takeOff, ScaleTo(node, 2, seconds * 0.6f));
    flight.Insert(takeOff + seconds * 0.6f, ScaleTo(node, 1, seconds * 0.5f));
    flight.InsertCallback(arrival, [&piece] { piece.MoveCompleted(); });
    flight.InsertCallback(arrival + secondsUntilRecycled, [&piece] { piece.DoRecycle(); });
  }
  void MoveCompleted(CollectAnimation& piece) const override {
    piece.CurrentLevel->DecreaseGoal(ItemType::Ufo, true);
    if (piece.AnimationTransform) piece.AnimationTransform->SetActive(false);
    PlayAudio(ItemType::Ufo, UfoLandSound);
  }
};

}  // namespace

const ICollectStrategy& ICollectStrategy::For(ItemType goalType) {
  static const DefaultCollectStrategy plain;
  static const DuckCollectStrategy duck;
  static const CarrotCollectStrategy carrot;
  static const BirdCollectStrategy bird;
  static const PenguinCollectStrategy penguin;
  static const UfoCollectStrategy ufo;
  switch (goalType) {
    case ItemType::Duck:
    case ItemType::GiantDuck:
      return duck;
    case ItemType::Carrot:
      return carrot;
    case ItemType::Bird:
      return bird;
    case ItemType::Penguin:
      return penguin;
    case ItemType::Ufo:
      return ufo;
    default:
      return plain;
  }
}

}  // namespace game
