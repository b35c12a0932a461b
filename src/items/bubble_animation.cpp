#include "items/bubble_animation.h"

#include <algorithm>

#include "board/cell.h"
#include "engine/fields.h"
#include "engine/sprite.h"
#include "items/bubble_controller.h"
#include "items/item_resources.h"
#include "items/item_resources_manager.h"
#include "shell/object_pool.h"

namespace game {
namespace {

using engine::Ease;
using engine::Vec3;

const engine::Register<BubbleAnimation> registered{"BubbleAnimation"};

constexpr float AnimationDelay = 0.15f, ShowDelay = 0.2f;
constexpr float OffsetX = 0.6f;
constexpr float StartScale = 0.4f;
constexpr float MinTime = 0.3f, MaxTime = 0.8f;

// Stretches the bubble in width and height alternately for as long as it flies.
void Wobble(engine::Node& bubble) {
  engine::KillTweens(bubble);
  bubble.SetScale(1);
  for (engine::Tween swing :
       {engine::ScaleToX(bubble, 1.2f, 0.1f), engine::ScaleToY(bubble, 1.2f, 0.1f).SetDelay(0.1f)})
    swing.SetEase(Ease::Linear).SetRepeats(-1, engine::Repeat::BackAndForth);
}

}  // namespace

void BubbleAnimation::Describe(engine::Fields& fields) {
  fields("Bubble", Bubble);
  fields("BubbleContainer", BubbleContainer);
}

Vec3 BubbleAnimation::GetBezierPosition(Vec3 from, Vec3 control, Vec3 to, float t) {
  const Vec3 point = (1 - t) * (1 - t) * from + 2 * (1 - t) * t * control + t * t * to;
  return {point.x, point.y, 0};
}

void BubbleAnimation::Prepare(const Cell& from, Cell& to, bool toLeft, std::function<void()> onThrown) {
  const Vec3 start = from.GetFrozenPosition() + Vec3(toLeft ? -OffsetX : OffsetX, 0, 0);
  const Vec3 end = to.GetFrozenPosition();
  engine::Node& flying = *BubbleContainer;
  flying.SetActive(false);
  flying.SetWorldPosition(start);
  flying.SetScale({0.1f, 0.1f, 1});
  flying.SetRotation({-66.7f, 0, 0});
  if (const ItemResources* fish = ItemResourcesManager::Find(ItemType::Fish)) fish->PlayAudio(0);

  engine::Sequence flight(*this);
  if (onThrown) flight.InsertCallback(AnimationDelay, std::move(onThrown));
  flight.InsertCallback(ShowDelay, [this] {
    BubbleContainer->SetActive(true);
    Wobble(*Bubble);
  });
  AddMovement(flight, start, end, toLeft);
  flight.OnComplete([this, end, target = engine::Ref<Cell>(to)] { Arrive(target.Get(), end); });
}

void BubbleAnimation::AddMovement(engine::Sequence& flight, Vec3 start, Vec3 end, bool toLeft) {
  const Vec3 half = (end - start) * 0.5f;
  // The path is curved towards the side that the fish faces.
  const float side = toLeft == (half.y > 0) ? 1 : -1;
  const Vec3 control = start + half + Vec3(-half.y, half.x, 0) * (0.5f * side);
  const auto fly = [=, this](float t) {
    BubbleContainer->SetWorldPosition(GetBezierPosition(start, control, end, t));
  };
  engine::Node& flying = *BubbleContainer;
  const float seconds = std::clamp(engine::Length(half) * 0.25f, MinTime, MaxTime);
  const float takeOff = ShowDelay + seconds / 10;
  flight.Insert(takeOff, engine::Animate(this, [] { return 0.0f; }, fly, 1, seconds).SetEase(Ease::Linear));
  flight.Insert(takeOff, engine::RotateTo(flying, Vec3(0, 0, 0), 0.3f));
  flight.Insert(takeOff, engine::ScaleTo(flying, StartScale, 0.1f));
  flight.Insert(takeOff + 0.1f, engine::ScaleTo(flying, 1, seconds - 0.1f));
}

void BubbleAnimation::Arrive(Cell* target, Vec3 position) {
  if (const ItemResources* fish = ItemResourcesManager::Find(ItemType::Fish)) fish->PlayParticle(0, position);
  if (target) target->ApplyReservedBubble(this);
  ObjectPool::Current().Recycle(Host());
}

// Plays the animation of a bubble that has just reached its cell. Until it ends, the bubble is in front of
// all others.
engine::Tween BubbleAnimation::ShowBubble(engine::Sprite& bubble) {
  const int lift = BubbleController::Instance()->BubbleCount;
  engine::Node& shown = bubble.Host();
  shown.Order += lift;
  if (const ItemResources* resources = ItemResourcesManager::Find(ItemType::Bubble)) resources->PlayAudio(3);
  shown.SetScale({0.9f, 0.9f, 1});
  engine::Sequence pop;
  for (const Vec3 scale : {Vec3(1.2f, 0.9f, 1), Vec3(1, 1.2f, 1), Vec3(1, 1, 1)})
    pop.Append(engine::ScaleTo(shown, scale, 0.1f).SetEase(Ease::Linear));
  pop.SetOwner(bubble).OnKill([&shown, lift] { shown.Order -= lift; });
  return pop;
}

}  // namespace game
