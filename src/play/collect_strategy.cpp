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
constexpr float ElasticAmplitude = 0.8f;

// Returns the sideways offset of the curve's middle. It is never 0, so every piece flies in an arc.
float SideOffset(Vec3 from, Vec3 target) {
  const float offset = (from.x - target.x) * 0.25f;
  return offset < 0 ? std::min(offset, -0.6f) : std::max(offset, 0.6f);
}

// Sets a curve from `from` to the goal. The curve bends towards a point `dip` below `from` and off to one
// side.
void SetCurve(CollectAnimation& master, Vec3 from, float dip, float secondsPerUnit) {
  master.MiddlePoint = from - Vec3(SideOffset(from, master.TargetPosition), dip, 0);
  master.CurveDuration =
      (Length(from - master.MiddlePoint) + Length(master.TargetPosition - master.MiddlePoint)) *
      secondsPerUnit;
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
  void StartAnimation(CollectAnimation& master) const override {
    Node& node = master.Host();
    const Vec3 start = node.WorldPosition();
    const float drop = float(master.YDelay) + 1.8f, dropSeconds = drop * 0.075f;
    const Vec3 bottom = start - Vec3(0, drop, 0);
    SetCurve(master, bottom, float(master.YDelay) + 0.5f, DefaultSecondsPerUnit);

    Sequence flight(node);
    flight.SetDelay(float(master.XDelay) * ColumnDelay);
    flight.Append(MoveToWorld(node, bottom, dropSeconds).SetEase(Ease::Linear));
    flight.Join(
        ScaleTo(node, master.GoalImageScale, dropSeconds + master.CurveDuration).SetEase(Ease::Linear));
    flight.InsertCallback(dropSeconds, [&master] { master.DownAnimationEnded(); });
    flight.OnComplete([&master] { master.MoveCompleted(); });
  }
  void MoveCompleted(CollectAnimation& master) const override {
    master.CurrentLevel->DecreaseGoal(master.GoalType, true);
    master.DoRecycle();
  }
};

// Ducks grow and then shrink during their flight, as if they flew towards the viewer and away again.
class DuckCollectStrategy : public DefaultCollectStrategy {
 public:
  void StartAnimation(CollectAnimation& master) const override {
    Node& node = master.Host();
    SetCurve(master, node.WorldPosition(), float(master.YDelay) + 0.5f, DefaultSecondsPerUnit);
    master.DownAnimationEnded();
    const float seconds = master.CurveDuration, scale = master.GoalImageScale;
    Sequence pulse(node);
    pulse.Append(ScaleTo(node, scale * 3.3334f, seconds * 0.4f).SetEase(Ease::OutQuad));
    pulse.AppendInterval(seconds * 0.2f);
    pulse.Append(ScaleTo(node, scale, seconds * 0.4f).SetEase(Ease::InQuad));
    pulse.OnComplete([&master] { master.MoveCompleted(); });
  }
};

// Carrots pop out of the hat and spin.
class CarrotCollectStrategy : public ICollectStrategy {
 public:
  void StartAnimation(CollectAnimation& master) const override {
    Node& node = master.Host();
    const Vec3 start = node.WorldPosition();
    master.UpdateSortingAfterDownAnimation();
    SetCurve(master, start, float(master.YDelay) + 0.5f, JumperSecondsPerUnit);

    const auto tilt = float(engine::Random::Visuals().Range(0, 90));
    node.SetWorldPosition(start + Vec3(0, 0.7f, 0));
    node.SetScale(0.48f);
    node.SetAngle(tilt);
    engine::Tween hop = MoveToWorld(node, start + Vec3(0, 3, 0), 1.5f);
    hop.SetEase(Ease::OutElastic, ElasticAmplitude);
    RotateTo(node, WithRandomSign(360), 0.4f, true).SetRelative().SetEase(Ease::OutSine);

    Sequence flight(node);
    flight.Append(ScaleTo(node, 0.8f, 0.15f));
    flight.Insert(0.6f, RotateTo(node, -tilt, master.CurveDuration).SetRelative());
    flight.InsertCallback(0.65f, [&master, hop]() mutable {
      hop.Kill();
      master.StartCurve(Ease::OutSine);
    });
    flight.OnComplete([&master] { master.MoveCompleted(); });
  }
  // Hides the carrot at the goal. The carrot returns to its pool half a second later, so that its particle
  // effect can end.
  void MoveCompleted(CollectAnimation& master) const override {
    master.CurrentLevel->DecreaseGoal(master.GoalType, true);
    if (master.CollectSpriteRenderer) master.CollectSpriteRenderer->SetEnabled(false);
    engine::CallLater(0.5f, [&master] { master.DoRecycle(); }).SetOwner(master);
  }
};

// Birds drop out of their house, hover and fly off.
class BirdCollectStrategy : public DefaultCollectStrategy {
 public:
  void StartAnimation(CollectAnimation& master) const override {
    Node& node = master.Host();
    const Vec3 start = node.WorldPosition();
    if (master.CurrentLevel->IsGoalCompleted(ItemType::Bird)) BirdHouseItem::ClearAllBirdHouses();
    master.UpdateSortingAfterDownAnimation();
    PlayAudio(ItemType::BirdHouse, 0);
    SetCurve(master, start, 2 - 0.5f * float(master.YDelay), JumperSecondsPerUnit * 0.7f);

    node.SetScale(0.4f);
    node.SetWorldPosition(start - Vec3(0, 0.1f, 0));
    const float drop = 0.35f + Lerp(0.5f, 1.3f, engine::Random::Visuals().Value());
    engine::Tween fall = MoveToWorld(node, start - Vec3(0, drop, 0), 1.35f);
    fall.SetDelay(0.03f).SetEase(Ease::OutElastic, ElasticAmplitude);

    const float seconds = master.CurveDuration;
    Sequence flight(node);
    flight.Append(ScaleTo(node, 1.1f, 0.2f));
    flight.Join(RotateTo(node, WithRandomSign(8), 0.2f).SetEase(Ease::OutBack));
    flight.AppendInterval(0.45f);
    flight.AppendCallback([&master, fall]() mutable {
      fall.Kill();
      master.StartCurve(Ease::Linear);
    });
    flight.Append(RotateTo(node, 1, seconds * 0.8f).SetEase(Ease::InQuad));
    flight.Append(ScaleTo(node, 0.8f, seconds * 0.2f).SetEase(Ease::Linear));
    flight.InsertCallback(0.1f, [start] {
      if (const ItemResources* house = ItemResourcesManager::Find(ItemType::BirdHouse))
        house->PlayParticle(0, start);
    });
    flight.OnComplete([&master] { master.MoveCompleted(); });
  }
};

// Penguins hop up and dive towards the goal.
class PenguinCollectStrategy : public DefaultCollectStrategy {
 public:
  void StartAnimation(CollectAnimation& master) const override {
    Node& node = master.Host();
    const Vec3 start = node.WorldPosition();
    master.UpdateSortingAfterDownAnimation();
    if (master.ShadowSortingGroup) Sorting{engine::Layer::UI, 1}.ApplyTo(*master.ShadowSortingGroup);
    if (master.SortingGroup) master.SortingGroup->Order = 50 - int(start.y * 10);
    PlayAudio(ItemType::Penguin, 3);
    SetCurve(master, start, 2 - 0.5f * float(master.YDelay), JumperSecondsPerUnit);

    node.SetScale(0.8f);
    engine::Tween hop = MoveToWorld(node, start + Vec3(0, 1, 0), 1.5f);
    hop.SetEase(Ease::OutElastic, ElasticAmplitude);

    const float seconds = master.CurveDuration;
    const float tilt = master.TargetPosition.x < start.x ? -8.0f : 8.0f;
    Sequence flight(node);
    flight.Append(ScaleTo(node, 1.3f, 0.2f)).Join(RotateTo(node, tilt, 0.2f).SetEase(Ease::OutBack));
    flight.AppendInterval(0.5f);
    flight.Append(ScaleTo(node, 1, seconds * 0.85f).SetEase(Ease::InQuad));
    flight.Append(ScaleTo(node, 0.8f, seconds * 0.05f).SetEase(Ease::OutQuad));
    flight.Insert(0.65f, RotateTo(node, 1, seconds).SetEase(Ease::InQuad));
    flight.InsertCallback(0.65f, [&master, hop]() mutable {
      hop.Kill();
      master.StartCurve(Ease::InSine);
    });
    flight.OnComplete([&master] { master.MoveCompleted(); });
  }
};

// UFOs wait a moment before they take off, and disappear when they reach the goal.
class UfoCollectStrategy : public ICollectStrategy {
 public:
  void StartAnimation(CollectAnimation& master) const override {
    Node& node = master.Host();
    if (master.CollectAnimator) master.CollectAnimator->Speed = 2;
    SetCurve(master, node.WorldPosition(), 6 - 0.5f * float(master.YDelay), JumperSecondsPerUnit * 0.7f);
    PlayAudio(ItemType::Ufo, 2);

    const float takeOff = 0.35f + float(master.XDelay + master.YDelay) * 0.1f;
    const float seconds = master.CurveDuration;
    Sequence flight(node);
    flight.InsertCallback(0.35f, [] { PlayAudio(ItemType::Ufo, 1); });
    if (Node* turning = master.AnimationTransform.Get())
      flight.Insert(0.35f, RotateTo(*turning, 45, seconds).SetRelative().SetEase(Ease::Linear));
    flight.InsertCallback(takeOff, [&master] {
      master.FallBlocker.Release();
      master.StartCurve(Ease::InQuad);
    });
    flight.Insert(takeOff, ScaleTo(node, 2, seconds * 0.6f));
    flight.Insert(takeOff + seconds * 0.6f, ScaleTo(node, 1, seconds * 0.5f));
    flight.InsertCallback(takeOff + seconds, [&master] { master.MoveCompleted(); });
    flight.InsertCallback(takeOff + seconds + 0.7f, [&master] { master.DoRecycle(); });
  }
  void MoveCompleted(CollectAnimation& master) const override {
    master.CurrentLevel->DecreaseGoal(ItemType::Ufo, true);
    for (auto* sprite : master.Host().GetAllInChildren<engine::Sprite>()) sprite->SetEnabled(false);
    PlayAudio(ItemType::Ufo, 3);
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
