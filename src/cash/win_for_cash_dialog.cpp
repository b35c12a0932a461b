#include "cash/win_for_cash_dialog.h"

#include "adverts/advertising_manager.h"
#include "cash/cash_comfig_help.h"
#include "engine/collider.h"
#include "engine/fields.h"
#include "engine/label.h"
#include "engine/preferences.h"
#include "engine/template.h"
#include "ui/dialog_manager.h"

namespace game {
namespace {

const engine::Register<WinForCashDialog> registered{"WinForCashDialog"};

constexpr std::string_view TutorialKey = "CashTutorial";
constexpr float ShownSeconds = 0.8f;

}  // namespace

void WinForCashDialog::Describe(engine::Fields& fields) {
  WinDialog::Describe(fields);
  fields("rewardCashCountText", rewardCashCountText);
  fields("hadCashCountText", hadCashCountText);
  fields("continueButton", continueButton);
  fields("viewVideoButton", viewVideoButton);
  fields("Wallet", Wallet);
  fields("tutorialPrefab", tutorialPrefab);
  fields.Action("OnButtonClick", [this] { OnButtonClick(); });
  fields.Action("OnWalletClick", [this] { OnWalletClick(); });
}

void WinForCashDialog::ShowResult(const LevelOutcome&) {
  ShowMoney(CashComfigHelp::LevelReward->Amount, CashComfigHelp::Cash);
  const bool canBeDoubled = CashComfigHelp::LevelReward->CanBeDoubled() && AdvertisingManager::HasAdverts();
  continueButton->SetActive(!canBeDoubled);
  viewVideoButton->SetActive(canBeDoubled);
}

void WinForCashDialog::ShowMoney(int reward, int balance) {
  _reward = reward;
  _balance = balance;
  rewardCashCountText->SetText("+" + CashComfigHelp::FormatDollars(reward));
  hadCashCountText->SetText(CashComfigHelp::FormatDollars(balance));
}

// Leaves the dialog. If a video has doubled the reward, the new amount is shown for a moment first.
void WinForCashDialog::OnRewardClaimed() {
  const int balance = CashComfigHelp::Cash, earned = balance - _balance;
  if (earned <= _reward) return Leave();
  ShowMoney(earned, balance);
  engine::PunchScale(rewardCashCountText->Host(), engine::Vec3(0.25f), ShownSeconds / 2, 3);
  engine::CallLater(*this, ShownSeconds, [this] { Leave(); });
}

// Plays a video, and claims the reward when it ends. The reward is doubled only if the player has watched the
// whole video.
void WinForCashDialog::OnButtonClick() {
  if (IsLeaving()) return;
  const auto onVideoEnded = [dialog = engine::Ref<WinDialog>(*this)](bool hasWatched) {
    const int multiple = hasWatched ? 2 : 1;
    ClaimReward(dialog, multiple);
  };
  const bool hasStarted = AdvertisingManager::ShowRewardedVideoButtonClicked("reward_cash", onVideoEnded);
  if (hasStarted)
    OnVideoStarted();
  else
    DialogManager::Instance()->ShowDialog("HintDialog");
}

// --- The wallet tutorial ---

void WinForCashDialog::PlayedIn() {
  WinDialog::PlayedIn();
  engine::Preferences& preferences = engine::Preferences::Current();
  if (preferences.HasKey(TutorialKey)) return;
  preferences.SetInt(TutorialKey, 1);
  _isOnTutorial = true;
  DisableColliders();
  engine::CallLater(*this, 1.3f, [this] { ShowWalletTutorial(); });
}

void WinForCashDialog::ShowWalletTutorial() {
  Wallet->Get<engine::BoxCollider>()->SetEnabled(true);
  engine::Node& tutorial = tutorialPrefab->Instantiate(&Host(), {0, -4.6f, 0});
  tutorial.SetScale({0.9f, 0.8f, 1});
  _tutorial = tutorial;
}

void WinForCashDialog::OnWalletClick() {
  if (_isOnTutorial) {
    _isOnTutorial = false;
    EnableColliders();
    if (_tutorial) _tutorial->Destroy();
  }
  DialogManager::Instance()->ShowDialog("WalletDialog");
}

}  // namespace game
