#include "dialogs/tavo_chest_item.h"

#include <cmath>
#include <utility>

#include "data/booster_catalogue.h"
#include "engine/effect.h"
#include "engine/fields.h"
#include "engine/format.h"
#include "engine/label.h"
#include "engine/sprite.h"
#include "engine/tween.h"
#include "ui/audio_manager.h"
#include "ui/shared_image_library.h"

namespace game {
namespace {

const engine::Register<TavoChestItem> registered{"TavoChestItem"};

// Returns the key of a title that is short enough for a card.
const char* CardTitleTerm(InventoryItemType type) {
  if (type == InventoryItemType::Coins) return "Coins2";
  if (type == InventoryItemType::Life) return "Life";
  const BoosterKind* booster = FindBooster(type);
  return booster ? booster->ShortName : nullptr;
}

constexpr int CoinSoundRepeats = 15;

}  // namespace

void TavoChestItem::Describe(engine::Fields& fields) {
  fields("BackFace", BackFace);
  fields("FrontFace", FrontFace);
  fields("RewardSpriteRenderer", RewardSpriteRenderer);
  fields("CoinPile", CoinPile);
  fields("TitleText", TitleText);
  fields("CountText", CountText);
  fields("PlaceParticle", PlaceParticle);
  fields("CounterContinousParticle", CounterContinousParticle);
  fields("CounterHitParticle", CounterHitParticle);
}

void TavoChestItem::SetContent(const Reward& reward) {
  _reward = reward;
  const bool coins = reward.Type == InventoryItemType::Coins;
  BackFace->SetActive(true);
  FrontFace->SetActive(false);
  CoinPile->SetActive(coins);
  RewardSpriteRenderer->Host().SetActive(!coins);
  RewardSpriteRenderer->Picture = SharedImageLibrary::GetSpriteByInventoryType(reward.Type);
  if (const char* title = CardTitleTerm(reward.Type)) TitleText->SetTerm(title);
  ShowCount(reward.Amount);
  if (reward.Type == InventoryItemType::Life) CountText->SetTerm("Full");
}

void TavoChestItem::ShowFront() {
  BackFace->SetActive(false);
  FrontFace->SetActive(true);
}

void TavoChestItem::Explode() { PlaceParticle->Play(); }

void TavoChestItem::ShowCount(int count) {
  _shownCount = count;
  CountText->SetText(engine::Format("+{0}", count));
}

// Counts up to the amount while the text grows, and then lets the text snap back to its size. For coins,
// counting always takes the same time. For other prizes, its duration depends on the amount.
void TavoChestItem::PlayCountAnimation() {
  const bool isCoins = _reward.Type == InventoryItemType::Coins;
  const float countStart = isCoins ? 1 : 1.2f;
  const float countDuration = isCoins ? 1.3f : 0.1f * float(_reward.Amount);
  const float countEnd = countStart + countDuration;
  const float largestScale = isCoins ? 1.8f : 2.2f;
  engine::Node& text = CountText->Host();
  text.SetActive(false);

  engine::Sequence animation(*this);
  animation.InsertCallback(1, [this, &text] {
    text.SetActive(true);
    ShowCount(0);
    CounterContinousParticle->Play();
  });
  animation.Insert(countStart,
                   engine::ScaleTo(text, largestScale, countDuration).SetEase(engine::Ease::Linear));
  animation.Insert(countStart, engine::Animate(
                                   this, [] { return 0.0f; },
                                   [this](float value) { ShowCountWithSound(int(std::lround(value))); },
                                   float(_reward.Amount), countDuration)
                                   .SetEase(engine::Ease::Linear));
  animation.Insert(countEnd + 0.1f, engine::ScaleTo(text, 1, 0.8f).SetEase(engine::Ease::OutElastic));
  animation.InsertCallback(countEnd + 0.2f, [this] {
    CounterContinousParticle->Stop();
    CounterHitParticle->Play();
    AudioManager::Play(AudioTag::UiGameplayStar3, PlayMode::Frame);
  });
}

// Coins play at most CoinSoundRepeats sounds in total, however many there are.
void TavoChestItem::ShowCountWithSound(int count) {
  const int previousCount = _shownCount;
  if (count == previousCount) return;
  ShowCount(count);
  const auto soundsUntil = [this](int coins) { return coins * CoinSoundRepeats / _reward.Amount; };
  if (_reward.Type != InventoryItemType::Coins)
    AudioManager::Play(AudioTag::ChestCardCountIncrease, PlayMode::Frame);
  else if (soundsUntil(count) != soundsUntil(previousCount))
    AudioManager::Play(AudioTag::UiCoinCollect, PlayMode::Multiple);
}

}  // namespace game
