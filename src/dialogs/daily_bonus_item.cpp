#include "dialogs/daily_bonus_item.h"

#include "data/inventory_item_type.h"
#include "dialogs/daily_bonus_dialog.h"
#include "engine/animator.h"
#include "engine/effect.h"
#include "engine/fields.h"
#include "engine/format.h"
#include "engine/label.h"
#include "engine/random.h"
#include "engine/sprite.h"
#include "engine/tween.h"
#include "ui/audio_manager.h"
#include "ui/event_based_sprite_button.h"
#include "ui/shared_image_library.h"

namespace game {
namespace {

const engine::Register<DailyBonusItem> registered{"DailyBonusItem"};

constexpr const char* IdleAnimation = "DailyBonusItemIdleAnimation1";
constexpr int FrontOrderOffset = 300;
constexpr float PickedScale = 1.2f, GlowScale = 5.2f;

}  // namespace

void DailyBonusItem::Describe(engine::Fields& fields) {
  fields("CardAnimator", CardAnimator);
  fields("Front", Front);
  fields("Back", Back);
  fields("RewardSpriteRenderer", RewardSpriteRenderer);
  fields("RewardGlowSpriteRenderer", RewardGlowSpriteRenderer);
  fields("CountText", CountText);
  fields("CardGlow", CardGlow);
  fields("ExplosionParticle", ExplosionParticle);
  fields.Action("OnClick", [this] { OnClick(); });
}

void DailyBonusItem::SetContent(const Reward& reward, int itemId, DailyBonusDialog& dialog) {
  _itemId = itemId;
  _dailyBonusDialog = dialog;
  Front->SetActive(false);
  Back->SetActive(true);
  const engine::Picture prize = SharedImageLibrary::GetSpriteByInventoryType(reward.Type);
  const engine::Picture glow = SharedImageLibrary::GetGlowSpriteByItemType(reward.Type);
  RewardSpriteRenderer->Picture = prize;
  RewardGlowSpriteRenderer->Picture = glow;
  RewardGlowSpriteRenderer->Size = RewardSpriteRenderer->Size * glow.Size() / prize.Size();
  const bool isLife = reward.Type == InventoryItemType::Life;
  CountText->Host().SetActive(isLife || reward.Type == InventoryItemType::Coins);
  CountText->SetText(engine::Format("+{0}", reward.Amount));
  if (isLife) CountText->SetStyle(*engine::TextStyle::Find("Label on red"));
  CardAnimator->Play(IdleAnimation, engine::Random::Visuals().Value());
}

void DailyBonusItem::EnableItem(bool enabled) {
  Host().Get<EventBasedSpriteButton>()->CanBeClicked = enabled;
}

void DailyBonusItem::OnClick() { _dailyBonusDialog->OnItemClicked(_itemId); }

void DailyBonusItem::PlayRareIdleAnimation() {
  CardAnimator->Trigger(engine::Random::Visuals().Value() > 0.5f ? "PlayRareIdleAnimation1"
                                                                 : "PlayRareIdleAnimation2");
}

void DailyBonusItem::PlayTurnAnimation(float delayTime, float rotateTime, bool cardSelected) {
  engine::Sequence turn(*this);
  if (cardSelected) AddPickedAnimation(turn);
  turn.Insert(delayTime,
              engine::RotateTo(Host(), engine::Vec3(0, -90, 0), rotateTime).SetEase(engine::Ease::Linear));
  turn.InsertCallback(delayTime + rotateTime, [this] {
    Front->SetActive(true);
    Back->SetActive(false);
  });
  turn.Insert(delayTime + rotateTime,
              engine::RotateTo(Host(), engine::Vec3(0, 0, 0), rotateTime).SetEase(engine::Ease::Linear));
}

// Makes the card jump forwards, land in front of the others and shine.
void DailyBonusItem::AddPickedAnimation(engine::Sequence& turn) {
  CardAnimator->Play(IdleAnimation);
  Host().Order += FrontOrderOffset;
  AudioManager::Play(AudioTag::DailyBonusCardTurn, PlayMode::Frame);
  turn.Insert(0, engine::ScaleTo(Host(), 1.7f, 0.2f).SetEase(engine::Ease::OutExpo));
  turn.Insert(0.2f, engine::ScaleTo(Host(), PickedScale, 0.2f).SetEase(engine::Ease::InExpo));
  turn.InsertCallback(0.45f, [this] { Shine(); });
}

void DailyBonusItem::Shine() {
  AudioManager::Play(AudioTag::DailyBonusCardLand, PlayMode::Frame);
  ExplosionParticle->Play();
  CardGlow->Host().SetActive(true);
  engine::ScaleTo(CardGlow->Host(), GlowScale, 1)
      .SetRepeats(-1, engine::Repeat::BackAndForth)
      .SetEase(engine::Ease::InOutSine);
}

}  // namespace game
