// Rewards that fly to where the player keeps them.
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>

#include "data/held_coins.h"
#include "engine/component.h"
#include "engine/node.h"
#include "engine/object.h"
#include "engine/per_run.h"

namespace engine {
class Template;
}

namespace game {

class InboxTab;
class MapCoinsDisplay;

// One for each map scene. An amount rises where the reward comes from, and a swarm of coins or hearts flies
// to its counter, which takes its share with each that lands. Places are those of the world.
//   HeldCoins coins = Gifts::Claim(rewards);
//   MapUIAnimationController::StartCoinCollectAnimation(std::move(coins), 10, place, [] { … });
class MapUIAnimationController : public engine::Component,
                                 public engine::SingleInstance<MapUIAnimationController> {
 public:
  void Describe(engine::Fields& fields) override;
  void OnStart() override;

  // The counter takes them as they land; the action runs after the last of `count`. Where there is no map, or
  // nothing flies, they count at once.
  static void StartCoinCollectAnimation(HeldCoins coins, int count, engine::Vec3 start,
                                        std::function<void()> onComplete = {});
  // Lives that are in the inbox already.
  static void StartLifeCollectAnimation(int amount, int count, engine::Vec3 start);

  // Where a reward will come from that a server still has to allow: under "LifeReq" and the id of the player
  // who was helped. `OnRefused` gives the player another try.
  struct StartPlace {
    engine::Ref<engine::Node> Place;
    std::function<void()> OnRefused;
  };
  std::map<std::string, StartPlace> PositionDictionary;
  // The reward has come: it flies from there, once. For a place that isn't known nothing flies.
  static void StartCoinCollectAnimationWithKey(HeldCoins coins, const std::string& key);
  // The player has changed teams too recently to help others.
  static void InformTeamLeaveAndRequestLimit(double secondsLeft, int64_t userId);

  engine::Link<engine::Node> CoinCollectPosition, LifeCollectPosition;
  engine::Link<MapCoinsDisplay> CoinBarDisplay;
  engine::Link<game::InboxTab> InboxTab;
  const engine::Template* CollectCoin = nullptr;
  const engine::Template* CollectLife = nullptr;
  const engine::Template* CollectAmount = nullptr;

 private:
  void ShowAmount(int amount, engine::Vec3 start) const;
  // `landed` is told the share of each, which add up to the amount.
  void Fly(int amount, int count, engine::Vec3 start, const engine::Template& kind, engine::Vec3 target,
           const std::function<void(int share)>& landed);

  HeldCoins _coinsUnderWay;
};

}  // namespace game
