#include "dialogs/tavo_chest_dialog.h"

#include <algorithm>
#include <iterator>
#include <string>

#include "analytics/event_sender.h"
#include "data/chest_helper.h"
#include "data/database_manager.h"
#include "data/gifts.h"
#include "data/inventory_helper.h"
#include "data/transaction.h"
#include "dialogs/tavo_chest_item.h"
#include "engine/animator.h"
#include "engine/effect.h"
#include "engine/fields.h"
#include "engine/guard.h"
#include "engine/random.h"
#include "engine/template.h"
#include "engine/visual_tweens.h"
#include "map/map_ui_animation_controller.h"
#include "map/new_map_page.h"
#include "shell/constants.h"
#include "shell/log_manager.h"
#include "ui/audio_manager.h"
#include "ui/dialog_library.h"

namespace game {
namespace {

using engine::Ease;

const engine::Register<TavoChestDialog> registered{"TavoChestDialog"};

constexpr const char* IdleAnimationIds[] = {"idle_mobile", "idle_mobile2", "idle_mobile3", "idle_mobile4",
                                            "idle_mobile5"};
constexpr float CardDistance = 3;
constexpr int MaxFlyingCoins = 15;
constexpr int CardOrder = 20, FlyingOrderOffset = 50;  // drawing order of a card, and its increase in flight
constexpr float RiseSeconds = 0.3f, HalfTurnSeconds = 0.15f, LandSeconds = 0.3f;  // of a flying card
constexpr float GrowSeconds = 0.35f, ShrinkSeconds = 0.2f;

// Returns the state of the chest's animation in which the card flies out.
const char* OpeningAnimation(int cardIndex, int cardCount) {
  if (cardIndex == cardCount - 1) return "open_last";
  return cardIndex == 0 ? "open" : "open2";
}

}  // namespace

void TavoChestDialog::Describe(engine::Fields& fields) {
  FullscreenDialog::Describe(fields);
  fields("BackgroundSpriteRenderer", BackgroundSpriteRenderer);
  fields("GradientSpriteRenderer", GradientSpriteRenderer);
  fields("Title", Title);
  fields("OpenButton", OpenButton);
  fields("ClaimButton", ClaimButton);
  fields("ChestAnimation", ChestAnimation);
  fields("Circle", Circle);
  fields("ChestTransform", ChestTransform);
  fields("ChestFallParticleSystem", ChestFallParticleSystem);
  fields("ChestOpenBurstParticleSystem", ChestOpenBurstParticleSystem);
  fields("ItemsContainer", ItemsContainer);
  fields("CardStartPosition", CardStartPosition);
  fields("Card", Card);
  fields("ScaleCurve", ScaleCurve);
  fields("MoveCurve", MoveCurve);
  fields.Action("OpenChest", [this] { OpenChest(); });
  fields.Action("ClaimRewards", [this] { ClaimRewards(); });
}

// --- Dropping the chest onto the screen ---

void TavoChestDialog::DialogCreated() {
  FullscreenDialog::DialogCreated();
  OpenButton->SetScale(0);
  ClaimButton->SetActive(false);
  ChestTransform->SetActive(false);
  ChestAnimation->EventRaised.Subscribe(
      *this, [this](const engine::Clip::Event& event) { ShowParticle(event.Value); });
  ChestAnimation->Completed.Subscribe(*this,
                                      [this](const engine::Clip& clip) { OnChestAnimationCompleted(clip); });
}

void TavoChestDialog::PlayDialogInAnimation() {
  Host().SetActive(true);
  if (_isShown) return Resume();
  _isShown = true;
  _idleAnimationCounter = engine::Random::Visuals().Range(0, int(std::size(IdleAnimationIds)));
  engine::Sequence show(*this);
  for (engine::Sprite* background : {BackgroundSpriteRenderer.Get(), GradientSpriteRenderer.Get()}) {
    const float fullAlpha = background->Color.A;
    background->Color.A = 0;
    show.Insert(0, engine::FadeTo(*background, fullAlpha, 0.5f));
  }
  for (engine::Node* part : {Circle.Get(), Title.Get()}) {
    const float fullScale = part->Scale().x;
    part->SetScale(0);
    show.Insert(0, engine::ScaleTo(*part, fullScale, 0.3f).SetEase(Ease::OutBack));
  }
  show.InsertCallback(0.5f, [this] {
    EnableColliders();
    AudioManager::Play(AudioTag::ChestFly, PlayMode::Multiple);
  });
  show.InsertCallback(0.6f, [this] {
    ChestTransform->SetActive(true);
    ChestAnimation->Play("fall");
  });
}

// Continues after another dialog has covered this one and interrupted the chest's animation.
void TavoChestDialog::Resume() {
  EnableColliders();
  if (!_isOpened)
    ChestAnimation->Play("fall");
  else if (_itemList.empty())
    StartRoutine(ShowPrizesLater());
  else
    ChestAnimation->Play("open_last", 1);  // at its end: the chest is open
}

void TavoChestDialog::ShowParticle(const std::string& value) {
  (value == "ChestFall" ? ChestFallParticleSystem : ChestOpenBurstParticleSystem)->Play();
}

void TavoChestDialog::OnChestAnimationCompleted(const engine::Clip& clip) {
  if (_isOpened) return;
  if (clip.Name == "fall") engine::ScaleTo(*OpenButton, 1, GrowSeconds);
  PlayIdleLater();
}

void TavoChestDialog::PlayIdleLater() {
  engine::CallLater(*this, engine::Random::Visuals().Range(0.2f, 1.0f), [this] {
    if (_isOpened) return;
    _idleAnimationCounter = (_idleAnimationCounter + 1) % int(std::size(IdleAnimationIds));
    ChestAnimation->Play(IdleAnimationIds[_idleAnimationCounter]);
  });
}

// --- Opening the chest ---

void TavoChestDialog::OpenChest() {
  if (_isOpened) return;
  _isOpened = true;
  OpenButton->SetActive(false);
  LogManager::Debug(LogTags::TavoChestDialog, "Chest Opened");
  StartRoutine(ShowPrizesLater());
}

engine::Routine TavoChestDialog::ShowPrizesLater() {
  co_await engine::Until([this] { return !ChestAnimation->IsPlaying(); });
  _rewards = PrepareRewards();
  ItemsContainer->SetPosition(
      {-CardDistance * float(_rewards.size() - 1) / 2, ItemsContainer->Position().y, 0});
  ShowNextReward(0);
}

Rewards TavoChestDialog::PrepareRewards() const { return ChestHelper::Instance()->GetTavoChestRewards(); }

TavoChestItem* TavoChestDialog::ShowNextReward(int index) {
  const int count = int(_rewards.size());
  if (index >= count) {
    OnAllCardsShown();
    return nullptr;
  }
  ChestAnimation->Play(OpeningAnimation(index, count));
  engine::Node& node = Card->Instantiate(ItemsContainer.Get());
  _itemList.emplace_back(node);
  node.SetWorldPosition(CardStartPosition->WorldPosition());
  node.SetScale(0);
  node.Order = CardOrder + FlyingOrderOffset + index;
  auto& card = *node.Get<TavoChestItem>();
  card.SetContent(_rewards[size_t(index)]);
  FlyCard(card, index);
  return &card;
}

// Animates the card: it shoots up, turns over and lands beside the other cards.
void TavoChestDialog::FlyCard(TavoChestItem& card, int index) {
  engine::Node& node = card.Host();
  engine::Sequence fly(*this);
  fly.AppendInterval(0.3f).AppendCallback([&node] {
    AudioManager::Play(AudioTag::ChestCardFly, PlayMode::Multiple);
    node.SetScale(0.2f);
  });
  fly.Append(engine::ScaleTo(node, 1.2f, RiseSeconds).SetEase(Ease::OutSine));
  fly.Join(engine::MoveToY(node, 0.57f, RiseSeconds).SetEase(Ease::OutSine));
  fly.Append(engine::RotateTo(node, engine::Vec3(10, 90, 0), HalfTurnSeconds).SetEase(Ease::Linear));
  fly.AppendCallback([&card, &node] {
    AudioManager::Play(AudioTag::ChestCardTurn, PlayMode::Multiple);
    card.ShowFront();
    node.SetRotation({10, -90, 0});
  });
  fly.Append(engine::RotateTo(node, engine::Vec3(0, 0, 0), HalfTurnSeconds).SetEase(Ease::Linear));
  fly.Join(engine::ScaleTo(node, 1, LandSeconds).SetEase(ScaleCurve));
  fly.Join(engine::MoveTo(node, {CardDistance * float(index), 0, 0}, LandSeconds).SetEase(MoveCurve));
  fly.OnComplete([this, &card, &node, index] {
    AudioManager::Play(AudioTag::ChestCardLand, PlayMode::Multiple);
    card.Explode();
    node.Order -= FlyingOrderOffset;
    ShowNextReward(index + 1);
  });
}

// --- Claiming the prizes ---

void TavoChestDialog::OnAllCardsShown() {
  ClaimButton->SetActive(true);
  ClaimButton->SetScale(0);
  engine::ScaleTo(*ClaimButton, 1, GrowSeconds);
  engine::CallLater(*this, Constants::PointFiveSeconds, [this] { Grant(); });
}

// Grants the prizes and marks the chest as opened in one transaction, so that a chest never gives its prizes
// twice.
void TavoChestDialog::Grant() {
  if (_isGranted) return;
  Transaction changes(*DatabaseManager::Instance());
  HeldCoins coins = Gifts::Claim(_rewards);
  ExecuteOpenChest(_rewards);
  changes.Commit();
  _coins = std::move(coins);
  _isGranted = true;
  if (OnChestClaimed) OnChestClaimed();
}

void TavoChestDialog::ExecuteOpenChest(const Rewards& rewards) {
  EventSender::SendTavoChestEvent(rewards);
  ChestHelper::Instance()->UpdateLevelTavoChestId();
}

void TavoChestDialog::ClaimRewards() {
  if (_isClaimed) return;
  _isClaimed = true;
  engine::RunGuarded("ClaimRewards", [this] { Grant(); });  // if this fails, the chest stays full
  Close();
}

engine::Tween TavoChestDialog::PlayDialogOutAnimation() {
  if (!_isClaimed) return FullscreenDialog::PlayDialogOutAnimation();  // another dialog covers this one
  DisableColliders();
  // Hides the dark overlay first, while this dialog's own background still covers it.
  if (auto* library = DialogLibrary::Instance()) library->HideDialogBackground();
  engine::KillTweens(*ClaimButton);  // it may still be growing
  engine::Sequence leave(*this);
  leave.Insert(0, engine::ScaleTo(*ClaimButton, 0, ShrinkSeconds));
  float time = ShrinkSeconds;
  for (const auto& card : _itemList) {
    leave.Insert(time, engine::ScaleTo(*card, 0, ShrinkSeconds).SetEase(Ease::InBack));
    leave.Insert(time, engine::MoveToY(*card, -1, ShrinkSeconds).SetEase(Ease::InBack));
    time += 0.1f;
  }
  leave.InsertCallback(time, [this] { ChestOpenBurstParticleSystem->Clear(); });
  for (engine::Node* rest : {Circle.Get(), ChestTransform.Get(), Title.Get()})
    leave.Insert(time, engine::ScaleTo(*rest, 0, ShrinkSeconds).SetEase(Ease::InBack));
  time += ShrinkSeconds;
  for (engine::Sprite* background : {BackgroundSpriteRenderer.Get(), GradientSpriteRenderer.Get()})
    leave.Insert(time, engine::FadeTo(*background, 0, 0.3f));
  return leave;
}

void TavoChestDialog::OnDialogClosed() {
  FullscreenDialog::OnDialogClosed();
  if (_coins.Amount() > 0) {
    const int flyingCoins = std::clamp(_coins.Amount() / 2, 1, MaxFlyingCoins);
    MapUIAnimationController::StartCoinCollectAnimation(
        std::move(_coins), flyingCoins, NewMapPage::CoinAnimationStartPosition, OnCoinsLanded);
  } else if (OnCoinsLanded) {
    OnCoinsLanded();
  }
}

}  // namespace game
