#include "adverts/advertising_manager.h"

#include <utility>

#include "adverts/ad_mediation_agent.h"
#include "analytics/outside_services.h"
#include "analytics/statistics_manager.h"
#include "cash/cash_comfig_help.h"
#include "data/level_helper.h"
#include "engine/clock.h"
#include "shell/log_manager.h"
#include "shell/task.h"
#include "social/friends/login_utils.h"
#include "store/tessary_billing_helper.h"
#include "ui/toast_manager.h"

namespace game {
namespace {

constexpr int64_t MinAwayMilliseconds = 15'000;  // shorter absences show no interstitial
constexpr float MaxRewardDelay = 1;              // maximum seconds from the end of a video to its reward

int NextLevel() { return LevelHelper::Instance()->GetHighestLevelUserWon() + 1; }

}  // namespace

bool AdvertisingManager::HasAdverts() { return AdMediationAgent::HasService(); }

void AdvertisingManager::ShowInterstitialButtonClicked(std::string_view placement) {
  if (!AdMediationAgent::Show(AdKind::Interstitial)) return;
  _isAdvertShown = true;
  CashComfigHelp::OnQueryAdInterCount();
  SendToService("Conversion", "ad_inter", {{"inter_placement", std::string(placement)}});
  StatisticsManager::Notify(&IEventStatistics::OnAD, "AD", "1", std::to_string(NextLevel()));
}

// Called by the click handlers of buttons that offer a video.
bool AdvertisingManager::ShowRewardedVideoButtonClicked(std::string_view placement,
                                                        std::function<void(bool)> onEnded) {
  if (!AdMediationAgent::Show(AdKind::Rewarded)) return false;
  _isAdvertShown = true;
  ReportVideoEnd(false);  // the previous video, if its reward hasn't arrived yet
  _onVideoEnded = std::move(onEnded);
  ++*_videoCount;
  SendToService("Conversion", "ad_reward", {{"reward_placement", std::string(placement)}});
  StatisticsManager::Notify(&IEventStatistics::OnAD, "AD", "0", "0");
  return true;
}

void AdvertisingManager::ShowBannerButtonClicked() {
  if (HasAdverts()) AdMediationAgent::ShowBanner(true);
}

void AdvertisingManager::HideBannerButtonClicked() {
  if (HasAdverts()) AdMediationAgent::ShowBanner(false);
}

// --- Callbacks from AdMediationAgent ---

void AdvertisingManager::OnLoadFailed(AdKind kind) {
  const bool rewarded = kind == AdKind::Rewarded;
  StatisticsManager::Notify(&IEventStatistics::OnADFailed, "ADFailed", rewarded ? "0" : "1",
                            rewarded ? "" : "加载插屏广告失败", std::to_string(NextLevel()),
                            rewarded ? "奖励视频广告准备失败" : "");
}

void AdvertisingManager::OnInterClose() {
  _isAdvertShown = false;
  SendToService("Conversion", "ad_init");
}

void AdvertisingManager::ReportVideoEnd(bool watched) {
  if (const auto onEnded = std::exchange(*_onVideoEnded, nullptr)) onEnded(watched);
}

// The video still covers the screen until OnRewardClose is called.
void AdvertisingManager::OnRewardComplete() {
  ReportVideoEnd(true);
  if (CashComfigHelp::IsCash) SendToService("Conversion", "ad_total");
}

void AdvertisingManager::OnRewardClose() {
  _isAdvertShown = false;
  if (*_onVideoEnded) StartTask(ReportVideoEndLater(_videoCount), LifeTime::App);
}

engine::Routine AdvertisingManager::ReportVideoEndLater(int video) {
  co_await engine::Seconds(MaxRewardDelay);
  if (video == _videoCount) ReportVideoEnd(false);
}

void AdvertisingManager::OnRewardDisplayFailed() {
  _isAdvertShown = false;
  ReportVideoEnd(false);
  ToastManager::ShowTerm("Error_TryAgain");
}

// --- Initialisation, and interstitials for returning players ---

void AdvertisingInit::Init() {
  if (AdMediationAgent::InitSDK())
    engine::Node::Make("Adverts").Add<AdvertisingInit>();  // receives OnPause from now on
}

void AdvertisingInit::OnPause(bool paused) {
  const int64_t now = engine::Clock::Current().UtcMilliseconds();
  const int64_t awayMilliseconds = now - _lastPauseChange;
  _lastPauseChange = now;
  AdMediationAgent::OnPause(paused);
  if (paused) {
    _skipsNextAdvert = AdvertisingManager::IsAdvertShown() || TessaryBillingHelper::PurchaseInProgress() ||
                       LoginUtils::LoginInprogress;
    return;
  }
  const bool isSkipped = std::exchange(_skipsNextAdvert, false);
  if (isSkipped || awayMilliseconds <= MinAwayMilliseconds) return;
  if (AdvertisingManager::CanShowInterstitialWhenCompleteLevel(NextLevel()))
    AdvertisingManager::ShowInterstitialButtonClicked("inter_reactive");
}

}  // namespace game
