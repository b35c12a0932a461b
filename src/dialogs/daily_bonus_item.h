// A card in the daily bonus dialog.
#pragma once

#include "data/reward.h"
#include "engine/component.h"
#include "engine/node.h"
#include "engine/object.h"

namespace engine {
class Animator;
class Effect;
class Label;
class Sequence;
class Sprite;
}  // namespace engine

namespace game {

class DailyBonusDialog;

class DailyBonusItem : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;

  // Sets the reward on the card, which lies face down at first. `itemId`: index of the card in the dialog.
  void SetContent(const Reward& reward, int itemId, DailyBonusDialog& dialog);
  // Sets whether the card can be picked.
  void EnableItem(bool enabled);
  // Turns the card over after `delayTime` seconds. The picked card moves in front of all others and shines.
  void PlayTurnAnimation(float delayTime, float rotateTime, bool cardSelected);
  // Plays a short animation to attract attention.
  void PlayRareIdleAnimation();

  engine::Link<engine::Animator> CardAnimator;
  engine::Link<engine::Node> Front, Back;
  engine::Link<engine::Sprite> RewardSpriteRenderer, RewardGlowSpriteRenderer, CardGlow;
  engine::Link<engine::Label> CountText;
  engine::Link<engine::Effect> ExplosionParticle;

 private:
  void OnClick();
  void AddPickedAnimation(engine::Sequence& turn);
  void Shine();

  engine::Ref<DailyBonusDialog> _dailyBonusDialog;
  int _itemId = 0;
};

}  // namespace game
