// A card with a prize out of a chest.
#pragma once

#include "data/reward.h"
#include "engine/component.h"
#include "engine/node.h"
#include "engine/object.h"

namespace engine {
class Effect;
class Label;
class Sprite;
}  // namespace engine

namespace game {

class TavoChestItem : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;

  // Shows its back first.
  void SetContent(const Reward& reward);
  void ShowFront();
  // It has landed.
  void Explode();
  // Counts up to what there is of it.
  void PlayCountAnimation();

  engine::Link<engine::Node> BackFace, FrontFace;
  engine::Link<engine::Sprite> RewardSpriteRenderer;
  engine::Link<engine::Node> CoinPile;  // in place of the picture
  engine::Link<engine::Label> TitleText, CountText;
  engine::Link<engine::Effect> PlaceParticle, CounterContinousParticle, CounterHitParticle;

 private:
  void ShowCount(int count);
  void CountUp(int count);

  Reward _reward;
  int _shownCount = 0;
};

}  // namespace game
