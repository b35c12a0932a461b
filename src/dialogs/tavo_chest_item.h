// A card with a prize from a chest.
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

  // Sets the prize. The card shows its back first.
  void SetContent(const Reward& reward);
  void ShowFront();
  // Emits sparks. Called when the card has landed.
  void Explode();
  // Counts up to the amount of the prize.
  void PlayCountAnimation();

  engine::Link<engine::Node> BackFace, FrontFace;
  engine::Link<engine::Sprite> RewardSpriteRenderer;
  engine::Link<engine::Node> CoinPile;  // replaces the picture if the prize is coins
  engine::Link<engine::Label> TitleText, CountText;
  engine::Link<engine::Effect> PlaceParticle, CounterContinousParticle, CounterHitParticle;

 private:
  void ShowCount(int count);
  void ShowCountWithSound(int count);

  Reward _reward;
  int _shownCount = 0;
};

}  // namespace game
