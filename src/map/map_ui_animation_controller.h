// Animations of rewards that fly to the player's counters.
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

// Shows rewards flying to their counters: the amount floats up, and a swarm of coins or hearts flies to the
// counter. The coin counter rises whenever a coin lands; the number of lives rises after the last heart.
// Positions are world positions. Each map scene has one controller.
class MapUIAnimationController : public engine::Component,
                                 public engine::SingleInstance<MapUIAnimationController> {
 public:
  void Describe(engine::Fields& fields) override;
  void OnStart() override;

  // Shows coins flying to their counter. `count`: number of coins that fly, each with a share of the amount;
  // at most 20. `onComplete` is called after the last one has landed. If there is no map or `count` is 0, the
  // amount is added to the counter immediately.
  static void StartCoinCollectAnimation(HeldCoins coins, int count, engine::Vec3 start,
                                        std::function<void()> onComplete = {});
  // Shows lives flying to the inbox, which must already contain them.
  static void StartLifeCollectAnimation(int amount, int count, engine::Vec3 start);

  // Starting point of the coins that the player gets for helping a teammate. The coins start to fly when the
  // server has granted them. If the player can't help yet because they have changed teams too recently,
  // OnRefused is called, so that they can try again.
  struct RewardSource {
    engine::Ref<engine::Node> StartNode;
    std::function<void()> OnRefused;
  };
  // Starting points of the coins for helping teammates. The keys are "LifeReq" followed by the user id of the
  // teammate who has requested a life.
  std::map<std::string, RewardSource> PositionDictionary;
  // Called when the server has granted the reward: removes the entry with this key from PositionDictionary
  // and shows the coins flying from its node. If there is no such entry, the counter rises immediately.
  static void StartCoinCollectAnimationWithKey(HeldCoins coins, const std::string& key);
  // Tells the player that they have changed teams too recently to help others.
  static void InformTeamLeaveAndRequestLimit(double secondsLeft, int64_t userId);

  engine::Link<engine::Node> CoinCollectPosition, LifeCollectPosition;
  engine::Link<MapCoinsDisplay> CoinBarDisplay;
  engine::Link<game::InboxTab> InboxTab;
  const engine::Template* CollectCoin = nullptr;
  const engine::Template* CollectLife = nullptr;
  const engine::Template* CollectAmount = nullptr;

 private:
  void LetCoinsFly(HeldCoins coins, int count, engine::Vec3 start, std::function<void()> onComplete);
  void ShowAmount(int amount, engine::Vec3 start) const;
  // Animates `itemCount` items that fly from `start` to `target` and share the amount. Calls `onLanded` for
  // each item that lands, with its share.
  static void LetItemsFly(int totalAmount, int itemCount, engine::Vec3 start,
                          const engine::Template& itemTemplate, engine::Vec3 target,
                          const std::function<void(int share)>& onLanded);

  HeldCoins _flyingCoins;
};

}  // namespace game
