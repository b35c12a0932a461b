#include "map/map_coins_display.h"

#include <utility>

#include "data/inventory_helper.h"
#include "engine/effect.h"
#include "engine/fields.h"
#include "engine/format.h"
#include "engine/label.h"
#include "engine/loop.h"
#include "engine/visual_tweens.h"
#include "shell/object_pool.h"
#include "shell/slow_check_time.h"
#include "shell/toast_manager.h"

namespace game {
namespace {
const engine::Register<MapCoinsDisplay> registered{"MapCoinsDisplay"};
}

void MapCoinsDisplay::Describe(engine::Fields& fields) {
  fields("CoinText", CoinText);
  fields("Glow", Glow);
  fields("CoinTransform", CoinTransform);
  fields("CoinCollectParticle", CoinCollectParticle);
  fields.Action("OnAddCoinClick", [] { ToastManager::Say("ComingSoon"); });
}

void MapCoinsDisplay::OnStart() {
  ObjectPool::Current().CreatePool(*CoinCollectParticle, 5);
  Refresh();
}

void MapCoinsDisplay::OnFrame() {
  if (!SlowCheckTime::ShouldPass()) Refresh();
}

void MapCoinsDisplay::Refresh() {
  const InventoryHelper& inventory = *InventoryHelper::Instance();
  const int coins = inventory.GetItemAmount(InventoryItemType::Coins) - inventory.DelayedCoins;
  if (std::exchange(_shown, coins) != coins) CoinText->SetText(engine::Format("{0:n0}", coins));
}

void MapCoinsDisplay::PlayHitAnimation(int increaseAmount) {
  InventoryHelper::Instance()->DelayedCoins -= increaseAmount;
  const uint64_t frame = engine::Loop::CurrentFrame();
  if (frame - _lastFrame < 2) return;
  _lastFrame = frame;
  engine::Node& coin = *CoinTransform;
  Glow->Color = engine::White.WithAlpha(0);
  coin.SetScale(1);
  _hitSeq.Kill();
  engine::Sequence hit(*this);
  hit.Insert(0, engine::ScaleTo(coin, 0.9f, 0.1f)).Insert(0.1f, engine::ScaleTo(coin, 1, 0.1f));
  hit.Insert(0, engine::FadeTo(*Glow, 0.3f, 0.1f)).Insert(0.1f, engine::FadeTo(*Glow, 0, 0.2f));
  _hitSeq = hit;
  PlayParticle();
}

void MapCoinsDisplay::PlayParticle() {
  engine::Node& particle = ObjectPool::Current().Spawn(*CoinCollectParticle, CoinTransform->WorldPosition());
  particle.Get<engine::Effect>()->Play();
  engine::CallLater(1, [&particle] { ObjectPool::Current().Recycle(particle); }).SetTarget(particle);
}

}  // namespace game
