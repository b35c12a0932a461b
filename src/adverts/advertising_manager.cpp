#include "adverts/advertising_manager.h"

#include <utility>

#include "adverts/ad_mediation_agent.h"
#include "analytics/outside_services.h"
#include "analytics/statistics_manager.h"
#include "cash/cash_comfig_help.h"
#include "data/level_helper.h"
#include "engine/clock.h"
#include "shell/log_manager.h"
#include "ui/toast_manager.h"

namespace game {
namespace {

constexpr int64_t AwayForAdvert = 15'000;  // milliseconds

int NextLevel() { return LevelHelper::Instance()->GetHighestLevelUserWon() + 1; }

}  // namespace

bool AdvertisingManager::HasAdverts() { return AdMediationAgent::HasService(); }

void AdvertisingManager::ShowInterstitialButtonClicked(std::string_view placement) {
  adShowNow = AdMediationAgent::Show(AdKind::Interstitial);
  if (!adShowNow) return;
  CashComfigHelp::OnQueryAdInterCount();
  TellService("Conversion", "ad_inter", {{"inter_placement", std::string(placement)}});
  StatisticsManager::Tell(&IEventStatistics::OnAD, "AD", "1", std::to_string(NextLevel()));
}

bool AdvertisingManager::ShowRewardedVideoButtonClicked(std::string_view placement) {
  adShowNow = AdMediationAgent::Show(AdKind::Rewarded);
  if (!adShowNow) {
    rewardedPlacementName = "None";
    return false;
  }
  TellService("Conversion", "ad_reward", {{"reward_placement", std::string(placement)}});
  StatisticsManager::Tell(&IEventStatistics::OnAD, "AD", "0", "0");
  return true;
}

void AdvertisingManager::ShowBannerButtonClicked() {
  if (HasAdverts()) AdMediationAgent::ShowBanner(true);
}

void AdvertisingManager::HideBannerButtonClicked() {
  if (HasAdverts()) AdMediationAgent::ShowBanner(false);
}

// --- What becomes of an advert ---

void AdvertisingManager::OnLoadFailed(bool rewarded) {
  StatisticsManager::Tell(&IEventStatistics::OnADFailed, "ADFailed", rewarded ? "0" : "1",
                          rewarded ? "" : "加载插屏广告失败", std::to_string(NextLevel()),
                          rewarded ? "奖励视频广告准备失败" : "");
}

void AdvertisingManager::OnInterClose() {
  adShowNow = false;
  TellService("Conversion", "ad_init");
}

// Outside of the cash mode, the dialog that asked for the video has given its reward already.
void AdvertisingManager::OnRewardComplete() {
  adShowNow = false;
  if (!CashComfigHelp::IsCash) return;
  CashComfigHelp::OnRewardedVideo(std::exchange(*rewardedPlacementName, "None"), true);
  TellService("Conversion", "ad_total");
}

void AdvertisingManager::OnRewardClose() {
  adShowNow = false;
  CashComfigHelp::OnRewardedVideo(std::exchange(*rewardedPlacementName, "None"), false);
}

void AdvertisingManager::OnRewardDisplayFailed() {
  OnRewardClose();
  if (auto* toast = ToastManager::Instance())
    toast->ShowErrorMessage("Rewarded VideoAd Show Failed,Try Again");
}

// --- The player comes back ---

void AdvertisingInit::Init() {
  if (!AdMediationAgent::HasService()) return;
  AdMediationAgent::InitSDK();
  engine::Node::Make("Adverts").Add<AdvertisingInit>();
}

void AdvertisingInit::OnPause(bool paused) {
  const int64_t now = engine::Clock::Current().UtcMilliseconds();
  const int64_t away = now - std::exchange(_time, now);
  if (paused) {
    _isNotShowAd = AdvertisingManager::adShowNow;
    return;
  }
  if (std::exchange(_isNotShowAd, false) || away <= AwayForAdvert) return;
  if (AdvertisingManager::CanShowInterstitialWhenCompleteLevel(NextLevel()))
    AdvertisingManager::ShowInterstitialButtonClicked("inter_reactive");
}

}  // namespace game
