#include "dialogs/daily_bonus_dialog.h"

#include "analytics/event_sender.h"
#include "data/daily_bonus_helper.h"
#include "data/database_manager.h"
#include "data/inventory_item_type.h"
#include "data/transaction.h"
#include "dialogs/daily_bonus_item.h"
#include "engine/fields.h"
#include "engine/guard.h"
#include "engine/label.h"
#include "engine/random.h"
#include "engine/template.h"
#include "engine/visual_tweens.h"
#include "map/lives_page_controller.h"
#include "map/map_ui_animation_controller.h"
#include "shell/camera_helper.h"
#include "ui/audio_manager.h"
#include "ui/dialog_library.h"

namespace game {
namespace {

const engine::Register<DailyBonusDialog> registered{"DailyBonusDialog"};

// Position of the first card, and distances between the columns and rows of cards.
constexpr engine::Vec3 FirstCardPosition{-3.02f, 3.678f, 0};
constexpr float CardDistance = 3.02f, RowDistance = 3.381f;
constexpr int Columns = 3;
constexpr float FirstCardDelay = 0.5f, CardInterval = 0.08f, DealDuration = 1.4f;
// The sounds accompany the dealing as a whole. They don't belong to single cards.
constexpr int CardSoundRepeats = 7;
constexpr float CardSoundInterval = 0.141f;
constexpr engine::Vec3 OffscreenOffset{0, 2.2f, 0};  // from an edge of the screen, in world units
constexpr float OverlayAlpha = 0.6f;
constexpr engine::Vec3 FlightStart{0, -2.45f, 0};  // world position

}  // namespace

void DailyBonusDialog::Describe(engine::Fields& fields) {
  FullscreenDialog::Describe(fields);
  fields("DailyBonusItem", DailyBonusItem);
  fields("CardsContainer", CardsContainer);
  fields("ClaimButton", ClaimButton);
  fields("DailyBonusTitle", DailyBonusTitle);
  fields("InfoTextContainer", InfoTextContainer);
  fields("InfoText", InfoText);
  fields("BlackLayerSpriteRenderer", BlackLayerSpriteRenderer);
  fields("Grounds", Grounds);
  fields("TextMoveCurve", TextMoveCurve);
  fields("CardMoveCurve", CardMoveCurve);
  fields.Action("ClaimDailyBonus", [this] { ClaimDailyBonus(); });
}

// --- Dealing the cards ---

void DailyBonusDialog::PlayDialogInAnimation() {
  Host().SetActive(true);
  EnableColliders();
  if (!_dailyBonusItemList.empty()) return StartRareIdles();  // another dialog had covered this one
  ClaimButton->SetActive(false);
  // As fast as the dark overlay below them. Otherwise, the screen would first get dark, then bright again.
  for (const auto& background : Grounds) {
    const float fullAlpha = background->Color.A;
    background->Color.A = 0;
    engine::FadeTo(*background, fullAlpha, DialogLibrary::FadeDuration);
  }
  SlideIn(*DailyBonusTitle, CameraHelper->Top + OffscreenOffset, 0.2f);
  SlideIn(*InfoTextContainer, CameraHelper->Bottom - OffscreenOffset, DealDuration);
  CreateDailyBonusCards(FirstCardDelay);
  PlayDealingSounds(FirstCardDelay);
  EnableCards(false);
  engine::CallLater(*this, DealDuration, [this] {
    EnableCards(true);
    StartRareIdles();
  });
}

void DailyBonusDialog::StartRareIdles() {
  const bool isPicked = _selectedItem.Type != InventoryItemType::None;
  if (Host().Active() && !isPicked && !_rareIdles.Running()) _rareIdles = StartRoutine(PlayRareIdles());
}

void DailyBonusDialog::SlideIn(engine::Node& node, engine::Vec3 from, float delay) const {
  const engine::Vec3 restPosition = node.Position();
  node.SetWorldPosition(from);
  engine::MoveTo(node, restPosition, 0.4f).SetEase(TextMoveCurve).SetDelay(delay);
}

void DailyBonusDialog::CreateDailyBonusCards(float startDelay) {
  for (const Reward& reward : DailyBonusHelper::Instance()->GetDailyBonusRewards()) {
    const int id = int(_dailyBonusItemList.size());
    engine::Node& card = DailyBonusItem->Instantiate(CardsContainer.Get());
    card.SetWorldPosition(CameraHelper->Bottom - OffscreenOffset);
    card.Get<game::DailyBonusItem>()->SetContent(reward, id, *this);
    _dailyBonusItemList.emplace_back(card.Get<game::DailyBonusItem>());
    const engine::Vec3 offset(float(id % Columns) * CardDistance, -float(id / Columns) * RowDistance, 0);
    engine::MoveTo(card, FirstCardPosition + offset, 0.6f)
        .SetEase(CardMoveCurve)
        .SetDelay(startDelay + CardInterval * float(id));
  }
}

void DailyBonusDialog::PlayDealingSounds(float startDelay) {
  for (int i = 0; i < CardSoundRepeats; ++i)
    engine::CallLater(*this, startDelay + CardSoundInterval * float(i),
                      [] { AudioManager::Play(AudioTag::DailyBonusCardFly, PlayMode::Multiple); });
}

void DailyBonusDialog::EnableCards(bool enabled) {
  for (const auto& card : _dailyBonusItemList) card->EnableItem(enabled);
}

engine::Routine DailyBonusDialog::PlayRareIdles() {
  constexpr float pauses[] = {1.8f, 2.4f, 3};
  while (true) {
    engine::Random& random = engine::Random::Visuals();
    _dailyBonusItemList[size_t(random.Range(0, int(_dailyBonusItemList.size())))]->PlayRareIdleAnimation();
    co_await engine::Seconds(pauses[random.Range(0, 3)]);
  }
}

// --- Picking a card ---

void DailyBonusDialog::OnItemClicked(int itemId) {
  _rareIdles.Stop();
  EnableCards(false);
  _selectedItem = DailyBonusHelper::Instance()->PickDailyBonusReward(itemId);
  // If the disk is full, ClaimDailyBonus tries to grant the reward again.
  engine::RunGuarded("DailyBonusDialog", [this] { Grant(); });
  for (int i = 0; i < int(_dailyBonusItemList.size()); ++i) {
    const bool picked = i == itemId;
    _dailyBonusItemList[size_t(i)]->PlayTurnAnimation(picked ? 0 : 1 + 0.05f * float(i), 0.2f, picked);
  }
  engine::FadeTo(*BlackLayerSpriteRenderer, OverlayAlpha, 0.5f);
  ChangeInfoText("DailyBonusTomorrow");
  engine::CallLater(*this, 0.1f, [this] {
    ClaimButton->SetActive(true);
    ClaimButton->SetScale(0);
    engine::ScaleTo(*ClaimButton, 1, 0.35f);
  });
}

void DailyBonusDialog::ChangeInfoText(std::string key) {
  engine::Sequence change(*this);
  change.Append(engine::FadeTo(*InfoText, 0, 0.5f));
  change.AppendCallback([this, key = std::move(key)] { InfoText->SetTerm(key); });
  change.Append(engine::FadeTo(*InfoText, 1, 0.5f));
}

// Grants the reward. Called as soon as a card is picked, so that the reward isn't lost if the app is closed.
void DailyBonusDialog::Grant() {
  if (_isGranted) return;
  DailyBonusHelper& bonus = *DailyBonusHelper::Instance();
  Transaction changes(*DatabaseManager::Instance());
  bonus.WaitForClaim();  // only records that a card was picked
  HeldCoins coins = bonus.ClaimDailyBonusClicked(_selectedItem.Type, _selectedItem.Amount);
  changes.Commit();
  _coins = std::move(coins);
  _isGranted = true;
  EventSender::SendDailyBonusEvent(_selectedItem.Type, _selectedItem.Amount);
}

void DailyBonusDialog::ClaimDailyBonus() {
  if (_isClaimed) return;
  _isClaimed = true;
  engine::RunGuarded("DailyBonusDialog", [this] { Grant(); });  // if this fails, the bonus stays available
  Close();
}

// Shrinks the cards, the labels and the button, and fades out the background.
engine::Tween DailyBonusDialog::PlayDialogOutAnimation() {
  if (!_isClaimed) return FullscreenDialog::PlayDialogOutAnimation();  // another dialog covers this one
  DisableColliders();
  // Hides the dark overlay first, while this dialog's own background still covers it.
  if (auto* library = DialogLibrary::Instance()) library->HideDialogBackground();
  engine::KillTweens(*ClaimButton);  // it may still be growing
  engine::Sequence leave(*this);
  for (const auto& card : _dailyBonusItemList)
    leave.Insert(0, engine::ScaleTo(card->Host(), 0, 0.25f).SetEase(engine::Ease::InQuad));
  for (engine::Node* part : {DailyBonusTitle.Get(), InfoTextContainer.Get(), ClaimButton.Get()})
    leave.Insert(0, engine::ScaleTo(*part, 0, 0.2f).SetEase(engine::Ease::InQuad));
  for (const auto& background : Grounds) leave.Insert(0.1f, engine::FadeTo(*background, 0, 0.2f));
  return leave;
}

void DailyBonusDialog::OnDialogClosed() {
  if (_isGranted) ShowFlyingReward();
  if (_onDialogClosed) _onDialogClosed();
  FullscreenDialog::OnDialogClosed();
}

// Shows coins flying to their counter on the map, or lives flying to the inbox.
void DailyBonusDialog::ShowFlyingReward() {
  constexpr int flyingCoins = 10, flyingLives = 5;
  if (_selectedItem.Type == InventoryItemType::Coins)
    MapUIAnimationController::StartCoinCollectAnimation(std::move(_coins), flyingCoins, FlightStart);
  if (_selectedItem.Type != InventoryItemType::Life) return;
  MapUIAnimationController::StartLifeCollectAnimation(_selectedItem.Amount, flyingLives, FlightStart);
  // Updates the lives page now, because the player already sees it while swiping to it.
  if (auto* page = LivesPageController::Instance()) page->Show();
}

}  // namespace game
