#include "map/map_ui_animation_controller.h"

#include <algorithm>

#include "engine/chance.h"
#include "engine/fields.h"
#include "engine/format.h"
#include "engine/label.h"
#include "engine/texts.h"
#include "engine/visual_tweens.h"
#include "map/inbox_tab.h"
#include "map/map_coins_display.h"
#include "shell/audio_manager.h"
#include "shell/camera_helper.h"
#include "shell/log_manager.h"
#include "shell/object_pool.h"
#include "ui/toast_manager.h"

namespace game {
namespace {

const engine::Register<MapUIAnimationController> registered{"MapUIAnimationController"};

using engine::Ease;

constexpr float NextOne = 0.1f, FlightSeconds = 1.7f;  // interval between two flights, and duration of each
constexpr int MostOfThem = 20;                         // more would take too long

void Run(const std::function<void()>& action) {
  if (action) action();
}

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

// ---- Flights

void MapUIAnimationController::StartCoinCollectAnimation(HeldCoins coins, int count, engine::Vec3 start,
                                                         std::function<void()> onComplete) {
  MapUIAnimationController* map = Instance();
  const int amount = coins.Amount();
  count = std::min(count, MostOfThem);
  if (map) map->ShowAmount(amount, start);
  if (!map || count <= 0) {
    coins.Land(amount);
    return Run(onComplete);
  }
  map->_coinsUnderWay.Join(std::move(coins));
  map->Fly(amount, count, start, *map->CollectCoin, map->CoinCollectPosition->WorldPosition(),
           [map](int share) {
             map->_coinsUnderWay.Land(share);
             map->CoinBarDisplay->PlayHitAnimation();
             AudioManager::Play(AudioTag::UiCoinCollect, PlayMode::Multiple);
           });
  if (amount > 1) AudioManager::Play(AudioTag::LevelWinCoinReward, PlayMode::Single);
  if (onComplete)
    engine::CallLater(NextOne * float(count) + FlightSeconds, std::move(onComplete)).SetTarget(*map);
}

void MapUIAnimationController::StartLifeCollectAnimation(int amount, int count, engine::Vec3 start) {
  MapUIAnimationController* map = Instance();
  if (!map) return;
  map->ShowAmount(amount, start);
  const engine::Ref<game::InboxTab> tab = map->InboxTab;
  map->Fly(amount, count, start, *map->CollectLife, map->LifeCollectPosition->WorldPosition(), [tab](int) {
    tab->PlayHitAnimation();
    AudioManager::Play(AudioTag::UiLifeCollect, PlayMode::Multiple);
  });
  engine::CallLater(NextOne * float(count) + FlightSeconds, [tab] {
    tab->UpdateToCurrentCount();
  }).SetTarget(*map);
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

void MapUIAnimationController::Fly(int amount, int count, engine::Vec3 start, const engine::Template& kind,
                                   engine::Vec3 target, const std::function<void(int share)>& landed) {
  engine::Chance& chance = engine::Chance::Looks();
  for (int i = 0; i < count; ++i) {
    const engine::Vec3 away{chance.Range(-0.75f, 0.75f), chance.Range(-0.4f, 0.4f), 0};
    engine::Node& thing = ObjectPool::Current().Spawn(kind, start + away);
    thing.SetScale(0);
    const int share = amount / count + (i < amount % count ? 1 : 0);
    engine::Sequence flight(thing);
    flight.AppendInterval(NextOne * float(i));
    flight.Append(engine::ScaleTo(thing, 1, 0.3f).SetEase(Ease::OutSine)).AppendInterval(0.1f);
    flight.Append(engine::MoveToWorld(thing, target, 1.3f).SetEase(Ease::InBack, 1.2f));
    flight.AppendCallback([&thing, share, landed] {
      landed(share);
      ObjectPool::Current().Recycle(thing);
    });
  }
}

// ---- Help for team mates

void MapUIAnimationController::StartCoinCollectAnimationWithKey(HeldCoins coins, const std::string& key) {
  MapUIAnimationController* map = Instance();
  const auto known =
      map ? map->PositionDictionary.extract(key) : std::map<std::string, StartPlace>::node_type();
  if (!known || !known.mapped().Place) return;
  // If the row has left the list in the meantime, its coins start at the edge of the visible area.
  engine::Vec3 start = known.mapped().Place->WorldPosition();
  const float edge = CameraHelper->Height / 2 - 3;
  start.y = std::clamp(start.y, -edge, edge);
  const int count = coins.Amount();
  StartCoinCollectAnimation(std::move(coins), count, start);
}

void MapUIAnimationController::InformTeamLeaveAndRequestLimit(double secondsLeft, int64_t userId) {
  LogManager::Debug(LogTags::MapUIAnimationController, "InformTeamLeaveAndRequestLimit seconds left:{0}",
                    secondsLeft);
  const std::string text = secondsLeft > 60
                               ? engine::Format(engine::Term("WaitForHelpPlural"), int(secondsLeft / 60) + 1)
                               : engine::Term("WaitForHelpSingular");
  if (ToastManager* toast = ToastManager::Instance()) toast->ShowErrorMessage(text);
  MapUIAnimationController* map = Instance();
  if (!map) return;
  const auto known = map->PositionDictionary.find("LifeReq" + std::to_string(userId));
  if (known != map->PositionDictionary.end()) Run(known->second.OnRefused);
}

}  // namespace game
