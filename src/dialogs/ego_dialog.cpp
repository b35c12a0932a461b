#include "dialogs/ego_dialog.h"

#include <algorithm>
#include <utility>

#include "adverts/advertising_manager.h"
#include "analytics/ab_data_helper.h"
#include "analytics/event_sender.h"
#include "analytics/statistics_manager.h"
#include "board/level.h"
#include "board/level_builder.h"
#include "cash/cash_comfig_help.h"
#include "data/inventory_helper.h"
#include "data/inventory_item_type.h"
#include "data/preference_keys.h"
#include "engine/fields.h"
#include "engine/format.h"
#include "engine/label.h"
#include "engine/preferences.h"
#include "engine/texts.h"
#include "levels/item_types.h"
#include "map/crown_display.h"
#include "play/tessary_top_panel.h"
#include "shell/camera_helper.h"
#include "store/bundle_shop_dialog.h"
#include "store/buy_coins_dialog.h"
#include "store/sales_data.h"
#include "ui/audio_manager.h"
#include "ui/dialog_library.h"
#include "ui/dialog_manager.h"
#include "ui/time_to_read.h"

namespace game {
namespace {

const engine::Register<EgoDialog> registered{"EgoDialog"};
const auto subscription = Level::MovesSpent.Subscribe(EgoDialog::Show);

constexpr float SlideOvershoot = 0.8f;  // used by all sliding animations
constexpr int DialogZ = -2;
constexpr int DefaultMoves = 5, MaxMoves = 99;

// Pieces that each offer adds to the board, from the first offer in a level to the fifth.
const std::vector<ItemType> rewards[EgoDialog::OfferCount] = {
    {},
    {ItemType::Rocket},
    {ItemType::Rocket, ItemType::Bomb},
    {ItemType::Rocket, ItemType::Bomb, ItemType::DiscoBall},
    {ItemType::Rocket, ItemType::Bomb, ItemType::DiscoBall, ItemType::Rocket, ItemType::Bomb,
     ItemType::DiscoBall},
};

int Coins() { return InventoryHelper::Instance()->GetItemAmount(InventoryItemType::Coins); }

// Draws the goals in front of the dark overlay, so that the player sees what is still missing. If `inFront`
// is false, undoes this.
void BringGoalsToFront(bool inFront) {
  const Level* level = LevelBuilder::ActiveLevel();
  if (level && level->CurrentTopPanel) level->CurrentTopPanel->ChangeGoalLabelSorting(inFront);
}

// Returns the number of moves in an offer.
int MoveCount() {
  const int abTestCount = AbDataHelper::GetMoveCountAccordingToAB();
  return abTestCount > 0 && abTestCount <= MaxMoves ? abTestCount : DefaultMoves;
}

}  // namespace

void EgoDialog::Show(Level& level) {
  auto* dialogs = DialogManager::Instance();
  if (!dialogs) return;
  const std::string name = "EgoDialog" + std::to_string(std::min(level.EgoDialogIndex, OfferCount));
  auto* dialog = dialogs->ShowDialog<EgoDialog>(name, {.ShowDarkBackground = false});
  if (auto* library = DialogLibrary::Instance()) library->ShowDialogBackground(false, 0.5f);
  if (dialog) dialog->SetLevel(level, level.EgoDialogIndex, true);
}

void EgoDialog::Describe(engine::Fields& fields) {
  SimpleDialog::Describe(fields);
  fields("UserCoins", UserCoins);
  fields("CostText", CostText);
  fields("MoveCountText", MoveCountText);
  fields("InfoText", InfoText);
  fields("BuyButton", BuyButton);
  fields("FreeButton", FreeButton);
  fields("VideoButton", VideoButton);
  fields("Cross", Cross);
  fields("RemoveFromDialog", RemoveFromDialog);
  fields("CrownRushTransform", CrownRushTransform);
  fields("CrownSpeech", CrownSpeech);
  fields("CrownStages", CrownStages);
  fields.Action("OnBuyClicked", [this] { OnBuyClicked(); });
  fields.Action("OnRewardVideoClick", [this] { OnRewardVideoClick(); });
  fields.Action("OnFreeClicked", [this] { OnFreeClicked(); });
}

// --- Opening and closing animations ---

void EgoDialog::DialogCreated() {
  VideoButton->SetActive(AdvertisingManager::HasAdverts());
  if (!AdvertisingManager::HasAdverts()) {
    const float middle = (BuyButton->Position().y + VideoButton->Position().y) / 2;
    for (auto& button : {BuyButton, FreeButton}) button->SetPosition({button->Position().x, middle});
  }
  DisableColliders();
  Host().SetWorldPosition({CameraHelper->Left.x - CameraHelper->Width, 0, DialogZ});
}

void EgoDialog::PlayDialogInAnimation() {
  BringGoalsToFront(true);
  engine::Sequence slide(*this);
  slide.Append(
      engine::MoveToWorld(Host(), {0, 0, DialogZ}, 1.5f).SetEase(engine::Ease::OutBack, SlideOvershoot));
  slide.InsertCallback(0.5f, [this] { EnableColliders(); });
}

engine::Tween EgoDialog::PlayDialogOutAnimation() {
  BringGoalsToFront(false);
  if (!_purchaseDone) _crownSequence.Complete();  // if the dialog reappears, its warning must be complete
  engine::KillTweens(*this);
  engine::KillTweens(Host());
  DisableColliders();
  if (_purchaseDone) AnimateBoughtMoves();
  const float offscreenX = CameraHelper->Right.x + CameraHelper->Width;
  return engine::MoveToWorld(Host(), {offscreenX, 0, DialogZ}, 0.6f)
      .SetEase(engine::Ease::InBack, SlideOvershoot);
}

// Shows the bought moves flying to the move counter. If the warning about losing crowns has replaced the
// description of the offer, the moves start at the buy button.
void EgoDialog::AnimateBoughtMoves() {
  if (!_level || !_level->CurrentTopPanel) return;
  if (CrownRushTransform->Active()) MoveCountText->Host().SetWorldPosition(BuyButton->WorldPosition());
  _level->CurrentTopPanel->AnimateBoughtMoves(*MoveCountText);
  MoveCountText->SetEnabled(false);
}

// --- The offer ---

void EgoDialog::SetLevel(Level& level, int index, bool shouldCheckFreeEgo) {
  _level = level;
  _egoId = std::clamp(index, 1, OfferCount);
  _eventName = "EGO-" + std::to_string(_egoId);
  _price = (*SalesData::EgoSteps)[size_t(_egoId - 1)].CostInCoins;
  CostText->SetText(engine::Format("{0:n0}", _price));
  _moves = MoveCount();
  ShowMoveCount();
  if (shouldCheckFreeEgo) MakeOfferFreeIfDue();
}

// Updates the displayed number of coins in every frame, because a video may have added some.
void EgoDialog::OnFrame() { UserCoins->SetText(engine::Format("{0:n0}", Coins())); }

void EgoDialog::ShowMoveCount() {
  const std::string count = std::to_string(_moves);
  const bool wide = count.size() > 1;
  MoveCountText->Spacing = wide ? -4 : 0;
  MoveCountText->SetText((wide ? "<size=70%>+</size>" : "+") + count);
  std::string info = engine::Term("Dialog_EgoDialog_Info");
  if (const size_t defaultCount = info.find(">5<"); defaultCount != info.npos)
    info.replace(defaultCount + 1, 1, count);
  InfoText->SetText(std::move(info));
}

// For an A/B test: makes one in FreeEgoInterval() offers free, counting only the first offer of each attempt.
// If the player declines the free offer, the first offer in their next attempt is free, too.
void EgoDialog::MakeOfferFreeIfDue() {
  if (_egoId != 1 || !AbDataHelper::IsFreeEgoABAvailable()) return;
  engine::Preferences& preferences = engine::Preferences::Current();
  const int interval = AbDataHelper::FreeEgoInterval();
  const int counter = preferences.GetInt(PreferenceKeys::EGO_COUNTER);
  if ((interval == 0 ? counter : counter % interval) != 0)
    return preferences.SetInt(PreferenceKeys::EGO_COUNTER, counter + 1);
  _isFreeEgo = true;
  _eventName += "-FREE";
  BuyButton->SetActive(false);
  FreeButton->SetActive(true);
}

void EgoDialog::OnBuyClicked() {
  if (_purchaseDone) return;
  const int before = Coins();
  const bool paid = InventoryHelper::Instance()->SpendItemIfPossible(InventoryItemType::Coins, _price, true);
  if (!paid && CashComfigHelp::IsCash) {
    DialogManager::Instance()->ShowDialog("BuyCoinInCashMapDialog");
    return;
  }
  EventSender::SendSpendingData(_eventName, before, _price, paid);
  if (paid) return Accept();
  BundleShopDialog::OpenFor(_price - before, BuyCoinsDialog::EgoIdToTriggerReason(_egoId));
}

void EgoDialog::OnRewardVideoClick() {
  if (_purchaseDone) return;
  _isRewardShow = AdvertisingManager::ShowRewardedVideoButtonClicked("reward_moves");
  if (_isRewardShow) return Accept();
  DialogManager::Instance()->ShowDialog("HintDialog");
}

void EgoDialog::Accept() {
  _purchaseDone = true;
  _closeEgoDialog = true;
  if (_level) {
    _level->LevelIncreasedMoveCount += _moves;
    StatisticsManager::Notify(&IEventStatistics::OnBuyMoves, "BuyMoves",
                              std::to_string(_level->Attempt.LevelNo), std::to_string(Coins()));
  }
  Close();
}

void EgoDialog::OnFreeClicked() {
  if (std::exchange(_purchaseDone, true)) return;
  engine::Preferences::Current().SetInt(PreferenceKeys::EGO_COUNTER, 1);
  _closeEgoDialog = true;
  Close();
}

// --- Closing the dialog ---

void EgoDialog::OnDestroyed() { BringGoalsToFront(false); }

void EgoDialog::Close() {
  if (_level && !_isRewardShow &&
      AdvertisingManager::CanShowInterstitialWhenCompleteLevel(_level->Attempt.LevelNo))
    AdvertisingManager::ShowInterstitialButtonClicked("inter_out_of_move");
  _crownSequence.SetSpeed(3);
  const int crowns = game::CrownDisplay::GetCrownStage();
  if (std::exchange(_closeEgoDialog, true) || crowns == 0) return SimpleDialog::Close();
  ShowCrownWarning(crowns);
}

// Replaces the description of the offer with a warning: a character points at the crowns that the player is
// about to give up. The close button is disabled until the player has had time to read the warning.
void EgoDialog::ShowCrownWarning(int stage) {
  engine::Node& crowns = *CrownRushTransform;
  crowns.SetActive(true);
  CrownStages->PrepareCrown(stage);
  const auto slide = [](engine::Node& node, float x, float seconds, engine::Ease ease) {
    const engine::Vec3 position = node.WorldPosition();
    return engine::MoveToWorld(node, {x, position.y, position.z}, seconds).SetEase(ease, SlideOvershoot);
  };
  engine::Sequence warning(*this);
  const float offscreenX = CameraHelper->Right.x + CameraHelper->Width;
  warning.Append(slide(*RemoveFromDialog, offscreenX, 0.4f, engine::Ease::InBack));
  // Hides the description, which is now beyond the edge of the screen. Otherwise, it would reappear if the
  // window got wider.
  warning.AppendCallback([this] { RemoveFromDialog->SetActive(false); });
  warning.Append(slide(crowns, 0, 0.6f, engine::Ease::OutBack));
  warning.Append(engine::ScaleTo(*CrownSpeech, 1, 0.3f).SetEase(engine::Ease::OutBack));
  Cross->Restart();
  warning.InsertCallback(0.5f, [this] {
    AudioManager::Play(AudioTag::CrownEgoDialog, PlayMode::Frame);
    Cross->Restart();  // the warning can't be read earlier
  });
  _crownSequence = warning;
}

void EgoDialog::OnDialogClosed() {
  if (!_level) return;
  if (!_purchaseDone) return _level->Lose(false);
  AudioManager::PlayStinger(Stingers::StingerEndGameOfferAccepted, true);
  _level->ContinueLevelAfterDelay(_moves, rewards[_egoId - 1]);
  if (_isFreeEgo && !_isRewardShow) EventSender::SendSpendingData(_eventName, Coins(), 0, true);
}

}  // namespace game
