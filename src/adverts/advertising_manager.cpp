#include "adverts/advertising_manager.h"

#include <utility>

#include "adverts/ad_mediation_agent.h"
#include "analytics/outside_services.h"
#include "analytics/statistics_manager.h"
#include "cash/cash_comfig_help.h"
#include "data/level_helper.h"
#include "engine/clock.h"
#include "shell/log_manager.h"
#include "store/tessary_billing_helper.h"
#include "ui/toast_manager.h"

namespace game {
namespace {

constexpr int64_t AwayForAdvert = 15'000;  // milliseconds

int NextLevel() { return LevelHelper::Instance()->GetHighestLevelUserWon() + 1; }

}  // namespace

bool AdvertisingManager::HasAdverts() { return AdMediationAgent::HasService(); }

void AdvertisingManager::ShowInterstitialButtonClicked(std::string_view placement) {
  _isShown = AdMediationAgent::Show(AdKind::Interstitial);
  if (!_isShown) return;
  CashComfigHelp::OnQueryAdInterCount();
  TellService("Conversion", "ad_inter", {{"inter_placement", std::string(placement)}});
  StatisticsManager::Tell(&IEventStatistics::OnAD, "AD", "1", std::to_string(NextLevel()));
}

bool AdvertisingManager::ShowRewardedVideoButtonClicked(std::string_view placement,
                                                        std::function<void(bool)> ended) {
  _isShown = AdMediationAgent::Show(AdKind::Rewarded);
  if (!_isShown) return false;
  _videoEnded = std::move(ended);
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
  _isShown = false;
  TellService("Conversion", "ad_init");
}

void AdvertisingManager::EndVideo(bool seen) {
  _isShown = false;
  if (const auto ended = std::exchange(*_videoEnded, nullptr)) ended(seen);
}

void AdvertisingManager::OnRewardComplete() {
  EndVideo(true);
  if (CashComfigHelp::IsCash) TellService("Conversion", "ad_total");
}

void AdvertisingManager::OnRewardClose() { EndVideo(false); }

void AdvertisingManager::OnRewardDisplayFailed() {
  OnRewardClose();
  ToastManager::Say("Error_TryAgain");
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
    _isNotShowAd = AdvertisingManager::IsShown() || TessaryBillingHelper::PurchaseInProgress();
    return;
  }
  if (std::exchange(_isNotShowAd, false) || away <= AwayForAdvert) return;
  if (AdvertisingManager::CanShowInterstitialWhenCompleteLevel(NextLevel()))
    AdvertisingManager::ShowInterstitialButtonClicked("inter_reactive");
}

}  // namespace game
