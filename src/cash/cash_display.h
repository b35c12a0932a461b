// What the map has besides in cash mode.
#pragma once

#include "engine/component.h"
#include "engine/node.h"
#include "engine/object.h"
#include "map/counter_hit.h"

namespace engine {
class Label;
class Sprite;
class Template;
}  // namespace engine

namespace game {

// The player's money. What still flies towards it doesn't count yet.
class CashDisplay : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnStart() override;
  void OnFrame() override;

  // So many of the cents that flew have landed.
  void PlayHitAnimation(int increaseAmount);

  engine::Link<engine::Label> CoinText;
  engine::Link<engine::Sprite> Glow;
  engine::Link<engine::Node> CoinTransform;  // the picture of the wallet
  const engine::Template* CoinCollectParticle = nullptr;

 private:
  CounterHit _hit;
  int _current = -1;
};

// Tells which level brings money next.
class NextRewardHintDisplay : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnStart() override;

  engine::Link<engine::Label> hintText;
};

// Asks the reward server every ten seconds how the lives stand.
class CheakLiftForSever : public engine::Component {
 public:
  void OnStart() override;
};

}  // namespace game
