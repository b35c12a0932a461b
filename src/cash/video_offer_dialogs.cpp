#include "cash/video_offer_dialogs.h"

#include <algorithm>

#include "adverts/advertising_manager.h"
#include "cash/cash_comfig_help.h"
#include "data/life_status_helper.h"
#include "engine/fields.h"
#include "engine/format.h"
#include "engine/label.h"
#include "engine/texts.h"
#include "shell/date_time_extensions.h"
#include "ui/dialog_manager.h"

namespace game {
namespace {

const engine::Register<OutOfLiivesInCashMapDialog> registeredLives{"OutOfLiivesInCashMapDialog"};
const engine::Register<BuyCoinInCashMapDialog> registeredCoins{"BuyCoinInCashMapDialog"};

constexpr const char* SmallColon = "<size=90%>:</size>";

const char* VideosLeftTerm(int left) {
  if (left > 1) return "ResidueViewADCount";
  return left == 1 ? "ResidueViewADCountOne" : "ResidueViewADCountZero";
}

// Shows a video and closes the dialog, or says that no video is available. `grantReward` is called if the
// player watches the video to the end.
void ShowVideo(Dialog& dialog, const char* placement, void (*grantReward)()) {
  const bool shown =
      AdvertisingManager::ShowRewardedVideoButtonClicked(placement, [grantReward](bool watched) {
        if (watched) grantReward();
      });
  if (shown)
    dialog.Close();
  else
    DialogManager::Instance()->ShowDialog("HintDialog");
}

}  // namespace

void OutOfLiivesInCashMapDialog::Describe(engine::Fields& fields) {
  OnCloseCallbackDialog::Describe(fields);
  fields("lifeCountText", lifeCountText);
  fields("timeLeftText", timeLeftText);
  fields("titleText", titleText);
  fields("addLifeCountText", addLifeCountText);
  fields("addLifeCountLimitText", addLifeCountLimitText);
  fields("residueNumText", residueNumText);
  fields("showAD", showAD);
  fields("limitShowAD", limitShowAD);
  fields.Action("OnFreeClick",
                [this] { ShowVideo(*this, "reward_Life", CashComfigHelp::OnAddStrengthByAd); });
}

void OutOfLiivesInCashMapDialog::DialogCreated() {
  OnCloseCallbackDialog::DialogCreated();
  const std::string lives = std::to_string(*CashComfigHelp::AddLifesCountEachView);
  addLifeCountText->SetText(lives);
  addLifeCountLimitText->SetText(lives);
}

// Shows how many more videos the player may watch today. Called every second, because the server's number may
// arrive late.
void OutOfLiivesInCashMapDialog::ShowVideosLeft() {
  const int videos = CashComfigHelp::ResidueViewLifeADCount;
  showAD->SetActive(videos > 0);
  limitShowAD->SetActive(videos <= 0);
  residueNumText->SetText(engine::Format(engine::Term(VideosLeftTerm(videos)), videos));
}

void OutOfLiivesInCashMapDialog::OnEnabled() { StartRoutine(ShowCountdown()); }

// Shows the number of lives and the time until the next one, until no life is missing.
engine::Routine OutOfLiivesInCashMapDialog::ShowCountdown() {
  while (true) {
    ShowVideosLeft();
    const LifeData lives = LifeStatusHelper::Instance()->CurrentLifeData();
    lifeCountText->SetText(std::to_string(std::max(lives.LivesCount, 0)));
    if (lives.LivesCount > 0) titleText->SetTerm("MoreLives");
    if (lives.LivesCount >= LifeStatusHelper::Instance()->MaximumLifes()) break;
    timeLeftText->SetText(DateTimeExtensions::FormatTimeLeft(lives.TimeLeft, SmallColon));
    co_await engine::Seconds(1);
  }
  timeLeftText->SetTerm("Full");
}

void BuyCoinInCashMapDialog::Describe(engine::Fields& fields) {
  SimpleDialog::Describe(fields);
  fields.Action("OnFreeClick", [this] { ShowVideo(*this, "reward_coin", CashComfigHelp::OnAddCoinsByAd); });
}

}  // namespace game
