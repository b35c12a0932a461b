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
const std::vector<ItemType> addedPieces[EgoDialog::OfferCount] = {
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
  const int offerNo = level.EgoDialogIndex;
  const std::string name = "EgoDialog" + std::to_string(std::min(offerNo, OfferCount));
  auto* dialog = dialogs->ShowDialog<EgoDialog>(name, {.ShowDarkBackground = false});
  if (!dialog) return;
  // Darkens the background here, because it fades in more slowly than behind other dialogs.
  if (auto* library = DialogLibrary::Instance()) library->ShowDialogBackground(false, 0.5f);
  dialog->SetLevel(level, offerNo, true);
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
  const bool hasVideos = AdvertisingManager::HasAdverts();
  VideoButton->SetActive(hasVideos);
  if (!hasVideos) {  // centres the other buttons
    const float middle = (BuyButton->Position().y + VideoButton->Position().y) / 2;
    for (auto& button : {BuyButton, FreeButton}) button->SetPosition({button->Position().x, middle});
  }
  DisableColliders();
  const float offscreenX = CameraHelper->Left.x - CameraHelper->Width;  // where the dialog slides in from
  Host().SetWorldPosition({offscreenX, 0, DialogZ});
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
  if (!_isAccepted) _crownWarning.Complete();  // if the dialog reappears, its warning must be complete
  engine::KillTweens(*this);
  engine::KillTweens(Host());
  DisableColliders();
  if (_isAccepted) AnimateBoughtMoves();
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

void EgoDialog::SetLevel(Level& level, int offerNo, bool canBeFree) {
  _level = level;
  _offerNo = std::clamp(offerNo, 1, OfferCount);
  _eventName = "EGO-" + std::to_string(_offerNo);
  _price = (*SalesData::EgoSteps)[size_t(_offerNo - 1)].CostInCoins;
  CostText->SetText(engine::Format("{0:n0}", _price));
  _moves = MoveCount();
  ShowMoveCount();
  if (canBeFree) MakeOfferFreeIfDue();
}

// Updates the displayed number of coins in every frame, because a video may have added some.
void EgoDialog::OnFrame() { UserCoins->SetText(engine::Format("{0:n0}", Coins())); }

void EgoDialog::ShowMoveCount() {
  const std::string count = std::to_string(_moves);
  const bool hasTwoDigits = count.size() > 1;
  MoveCountText->Spacing = hasTwoDigits ? -4 : 0;
  MoveCountText->SetText((hasTwoDigits ? "<size=70%>+</size>" : "+") + count);
  // In every language, the text contains the default number of moves between two tags.
  constexpr std::string_view defaultCount = ">5<";
  std::string info = engine::Term("Dialog_EgoDialog_Info");
  if (const size_t found = info.find(defaultCount); found != info.npos)
    info.replace(found, defaultCount.size(), ">" + count + "<");
  InfoText->SetText(std::move(info));
}

// For an A/B test: makes one in FreeEgoInterval() offers free, counting only the first offer of each attempt.
// If the player declines the free offer, the first offer in their next attempt is free, too.
void EgoDialog::MakeOfferFreeIfDue() {
  const bool isFirstOffer = _offerNo == 1;
  if (!isFirstOffer || !AbDataHelper::IsFreeEgoABAvailable()) return;
  engine::Preferences& preferences = engine::Preferences::Current();
  const int interval = AbDataHelper::FreeEgoInterval();
  const int counter = preferences.GetInt(PreferenceKeys::EGO_COUNTER);
  const bool isDue = counter == 0 || (interval != 0 && counter % interval == 0);
  if (!isDue) return preferences.SetInt(PreferenceKeys::EGO_COUNTER, counter + 1);
  _isFree = true;
  _eventName += "-FREE";
  BuyButton->SetActive(false);
  FreeButton->SetActive(true);
}

void EgoDialog::OnBuyClicked() {
  if (_isAccepted) return;
  const int coinsBefore = Coins();
  const bool paid = InventoryHelper::Instance()->SpendItemIfPossible(InventoryItemType::Coins, _price, true);
  if (!paid && CashComfigHelp::IsCash) {
    DialogManager::Instance()->ShowDialog("BuyCoinInCashMapDialog");
    return;
  }
  EventSender::SendSpendingData(_eventName, coinsBefore, _price, paid);
  if (paid) return Accept();
  BundleShopDialog::OpenFor(_price - coinsBefore, BuyCoinsDialog::EgoIdToTriggerReason(_offerNo));
}

void EgoDialog::OnRewardVideoClick() {
  if (_isAccepted) return;
  _isPaidByVideo = AdvertisingManager::ShowRewardedVideoButtonClicked("reward_moves");
  if (_isPaidByVideo) return Accept();
  DialogManager::Instance()->ShowDialog("HintDialog");
}

void EgoDialog::Accept() {
  _isAccepted = true;
  if (_level) {
    _level->LevelIncreasedMoveCount += _moves;
    StatisticsManager::Notify(&IEventStatistics::OnBuyMoves, "BuyMoves",
                              std::to_string(_level->Attempt.LevelNo), std::to_string(Coins()));
  }
  Close();
}

void EgoDialog::OnFreeClicked() {
  if (_isAccepted) return;
  _isAccepted = true;
  engine::Preferences::Current().SetInt(PreferenceKeys::EGO_COUNTER, 1);
  Close();
}

// --- Closing the dialog ---

void EgoDialog::OnDestroyed() { BringGoalsToFront(false); }

// If the player would lose crowns, the first call only shows a warning, and the second one closes the dialog.
void EgoDialog::Close() {
  if (_level && !_isPaidByVideo &&
      AdvertisingManager::CanShowInterstitialWhenCompleteLevel(_level->Attempt.LevelNo))
    AdvertisingManager::ShowInterstitialButtonClicked("inter_out_of_move");
  _crownWarning.SetSpeed(3);  // in case it is still playing
  const int crowns = game::CrownDisplay::GetCrownStage();
  if (_isAccepted || _hasShownCrownWarning || crowns == 0) return SimpleDialog::Close();
  _hasShownCrownWarning = true;
  ShowCrownWarning(crowns);
}

// Replaces the description of the offer with a warning: a character points at the crowns that the player is
// about to give up. The close button is disabled until the player has had time to read the warning.
void EgoDialog::ShowCrownWarning(int crownCount) {
  engine::Node& crowns = *CrownRushTransform;
  crowns.SetActive(true);
  CrownStages->PrepareCrown(crownCount);
  const auto slide = [](engine::Node& node, float x, float seconds, engine::Ease ease) {
    const engine::Vec3 position = node.WorldPosition();
    return engine::MoveToWorld(node, {x, position.y, position.z}, seconds).SetEase(ease, SlideOvershoot);
  };
  // Beside the dialog, where the template puts the warning, a wide window would already show it.
  const engine::Vec3 start = crowns.WorldPosition();
  crowns.SetWorldPosition({std::max(start.x, CameraHelper->Right.x + 5), start.y, start.z});
  engine::Sequence warning(*this);
  const float offscreenX = CameraHelper->Right.x + CameraHelper->Width;
  warning.Append(slide(*RemoveFromDialog, offscreenX, 0.4f, engine::Ease::InBack));
  // Hides the description, which is now beyond the edge of the screen. Otherwise, it would reappear if the
  // window got wider.
  warning.AppendCallback([this] { RemoveFromDialog->SetActive(false); });
  warning.Append(slide(crowns, 0, 0.6f, engine::Ease::OutBack));
  warning.Append(engine::ScaleTo(*CrownSpeech, 1, 0.3f).SetEase(engine::Ease::OutBack));
  Cross->Restart();  // disables the close button for a moment
  warning.InsertCallback(0.5f, [this] {
    AudioManager::Play(AudioTag::CrownEgoDialog, PlayMode::Frame);
    Cross->Restart();  // the warning can't be read earlier
  });
  _crownWarning = warning;
}

void EgoDialog::OnDialogClosed() {
  if (!_level) return;
  if (!_isAccepted) return _level->Lose(false);
  AudioManager::PlayStinger(Stingers::StingerEndGameOfferAccepted, true);
  _level->ContinueLevelAfterDelay(_moves, addedPieces[_offerNo - 1]);
  if (_isFree && !_isPaidByVideo) EventSender::SendSpendingData(_eventName, Coins(), 0, true);
}

}  // namespace game
