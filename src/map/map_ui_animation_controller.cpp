#include "map/map_ui_animation_controller.h"

#include <algorithm>

#include "engine/fields.h"
#include "engine/format.h"
#include "engine/label.h"
#include "engine/random.h"
#include "engine/texts.h"
#include "engine/visual_tweens.h"
#include "map/inbox_tab.h"
#include "map/map_coins_display.h"
#include "shell/camera_helper.h"
#include "shell/log_manager.h"
#include "shell/object_pool.h"
#include "ui/audio_manager.h"
#include "ui/toast_manager.h"

namespace game {
namespace {

const engine::Register<MapUIAnimationController> registered{"MapUIAnimationController"};

using engine::Ease;

constexpr float FlightInterval = 0.1f, FlightSeconds = 1.7f;
constexpr int MaxFlyingItems = 20;  // more would take too long
constexpr float EdgeMargin = 3;     // at the upper and the lower edge of the screen, where the map's bars are

// Returns the time until the last of these items has landed, in seconds.
float TimeToLand(int itemCount) { return FlightInterval * float(itemCount) + FlightSeconds; }

}  // namespace

void MapUIAnimationController::Describe(engine::Fields& fields) {
  fields("CoinCollectPosition", CoinCollectPosition);
  fields("LifeCollectPosition", LifeCollectPosition);
  fields("CoinBarDisplay", CoinBarDisplay);
  fields("InboxTab", InboxTab);
  fields("CollectCoin", CollectCoin);
  fields("CollectLife", CollectLife);
  fields("CollectAmount", CollectAmount);
}

void MapUIAnimationController::OnStart() {
  ObjectPool::Current().CreatePool(*CollectCoin, 5);
  ObjectPool::Current().CreatePool(*CollectAmount, 2);
}

// --- Flights ---

void MapUIAnimationController::StartCoinCollectAnimation(HeldCoins coins, int count, engine::Vec3 start,
                                                         std::function<void()> onComplete) {
  MapUIAnimationController* controller = Instance();
  if (controller) controller->ShowAmount(coins.Amount(), start);
  if (controller && count > 0)
    return controller->LetCoinsFly(std::move(coins), std::min(count, MaxFlyingItems), start,
                                   std::move(onComplete));
  coins.Release(coins.Amount());
  if (onComplete) onComplete();
}

void MapUIAnimationController::LetCoinsFly(HeldCoins coins, int count, engine::Vec3 start,
                                           std::function<void()> onComplete) {
  const int amount = coins.Amount();
  _flyingCoins.Join(std::move(coins));
  LetItemsFly(amount, count, start, *CollectCoin, CoinCollectPosition->WorldPosition(), [this](int share) {
    _flyingCoins.Release(share);
    CoinBarDisplay->PlayHitAnimation();
    AudioManager::Play(AudioTag::UiCoinCollect, PlayMode::Multiple);
  });
  if (amount > 1) AudioManager::Play(AudioTag::LevelWinCoinReward, PlayMode::Single);
  if (onComplete) engine::CallLater(*this, TimeToLand(count), std::move(onComplete));
}

void MapUIAnimationController::StartLifeCollectAnimation(int amount, int count, engine::Vec3 start) {
  MapUIAnimationController* controller = Instance();
  if (!controller) return;
  controller->ShowAmount(amount, start);
  const engine::Vec3 target = controller->LifeCollectPosition->WorldPosition();
  LetItemsFly(amount, count, start, *controller->CollectLife, target, [controller](int) {
    controller->InboxTab->PlayHitAnimation();
    AudioManager::Play(AudioTag::UiLifeCollect, PlayMode::Multiple);
  });
  const auto updateInboxTab = [controller] { controller->InboxTab->UpdateToCurrentCount(); };
  engine::CallLater(*controller, TimeToLand(count), updateInboxTab);
}

void MapUIAnimationController::ShowAmount(int amount, engine::Vec3 start) const {
  engine::Node& node = ObjectPool::Current().Spawn(*CollectAmount, start);
  engine::Label& text = *node.Get<engine::Label>();
  text.SetText("+" + std::to_string(amount));
  text.Color.A = 0;
  node.SetScale(0);
  engine::Sequence rise(node);
  rise.Insert(0, engine::FadeTo(text, 1, 1)).Insert(1.5f, engine::FadeTo(text, 0, 0.5f));
  rise.Insert(0, engine::ScaleTo(node, 1, 0.5f).SetEase(Ease::OutSine));
  rise.Insert(0, engine::MoveToWorld(node, start + engine::Vec3(0, 2, 0), 2).SetEase(Ease::InQuad));
  rise.OnComplete([&node] { ObjectPool::Current().Recycle(node); });
}

void MapUIAnimationController::LetItemsFly(int totalAmount, int itemCount, engine::Vec3 start,
                                           const engine::Template& itemTemplate, engine::Vec3 target,
                                           const std::function<void(int share)>& onLanded) {
  engine::Random& random = engine::Random::Visuals();
  for (int i = 0; i < itemCount; ++i) {
    const engine::Vec3 offset{random.Range(-0.75f, 0.75f), random.Range(-0.4f, 0.4f), 0};
    engine::Node& item = ObjectPool::Current().Spawn(itemTemplate, start + offset);
    item.SetScale(0);
    const bool getsRemainder = i < totalAmount % itemCount;  // if the amount can't be divided equally
    const int share = totalAmount / itemCount + (getsRemainder ? 1 : 0);
    engine::Sequence flight(item);
    flight.AppendInterval(FlightInterval * float(i));
    flight.Append(engine::ScaleTo(item, 1, 0.3f).SetEase(Ease::OutSine)).AppendInterval(0.1f);
    flight.Append(engine::MoveToWorld(item, target, 1.3f).SetEase(Ease::InBack, 1.2f));
    flight.AppendCallback([&item, share, onLanded] {
      onLanded(share);
      ObjectPool::Current().Recycle(item);
    });
  }
}

// --- Rewards for helping teammates ---

void MapUIAnimationController::StartCoinCollectAnimationWithKey(HeldCoins coins, const std::string& key) {
  MapUIAnimationController* controller = Instance();
  if (!controller) return;
  const auto source = controller->PositionDictionary.extract(key);
  if (!source || !source.mapped().StartNode) return;
  // The row may have scrolled out of view in the meantime. Its coins then start at the edge of the visible
  // area.
  engine::Vec3 start = source.mapped().StartNode->WorldPosition();
  const float edge = CameraHelper->Height / 2 - EdgeMargin;
  start.y = std::clamp(start.y, -edge, edge);
  const int count = coins.Amount();
  StartCoinCollectAnimation(std::move(coins), count, start);
}

// Tells the player how long they can't help their new teammates, and lets them try again with this one.
void MapUIAnimationController::InformTeamLeaveAndRequestLimit(double secondsLeft, int64_t userId) {
  LogManager::Debug(LogTags::MapUIAnimationController, "InformTeamLeaveAndRequestLimit seconds left:{0}",
                    secondsLeft);
  const int minutesLeft = int(secondsLeft / 60) + 1;
  const std::string text = secondsLeft > 60 ? engine::Format(engine::Term("WaitForHelpPlural"), minutesLeft)
                                            : engine::Term("WaitForHelpSingular");
  ToastManager::ShowErrorMessage(text);
  MapUIAnimationController* controller = Instance();
  if (!controller) return;
  const auto source = controller->PositionDictionary.find("LifeReq" + std::to_string(userId));
  if (source != controller->PositionDictionary.end() && source->second.OnRefused) source->second.OnRefused();
}

}  // namespace game
