// The player's coins, in the bar above the map.
#pragma once

#include <string>

#include "engine/component.h"
#include "engine/node.h"
#include "engine/object.h"
#include "map/counter_hit_effect.h"

namespace engine {
class Label;
class Sprite;
class Template;
}  // namespace engine

namespace game {

// Shows the number of coins, without those that are still flying to the display. In cash mode, a second
// display shows the player's money (CashDisplay).
class MapCoinsDisplay : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnStart() override;
  void OnFrame() override;

  // Called when a flying coin has landed.
  void PlayHitAnimation();

  engine::Link<engine::Label> CoinText;
  engine::Link<engine::Sprite> Glow;
  engine::Link<engine::Node> CoinTransform;  // the picture of the coin
  const engine::Template* CoinCollectParticle = nullptr;

 protected:
  virtual int Amount() const;
  virtual std::string AmountText(int amount) const;

 private:
  void Refresh();

  CounterHitEffect _hitEffect;
  int _shownAmount = -1;
};

}  // namespace game
