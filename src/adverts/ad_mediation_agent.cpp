#include "adverts/ad_mediation_agent.h"

#include <algorithm>
#include <functional>
#include <iterator>
#include <memory>

#include "adverts/advertising_manager.h"
#include "engine/clock.h"
#include "engine/guard.h"
#include "shell/addresses.h"
#include "shell/log_manager.h"
#include "shell/task.h"

namespace game {
namespace {

// Seconds until the next attempt to load an advert, by number of consecutive failures.
constexpr int RetrySeconds[] = {0, 2, 4, 6, 15, 30, 60};
constexpr int StepsPerSecond = int(engine::StepsPerSecond);  // engine::Loop counts pauses in steps

class SimulatedAds : public AdService {
 public:
  void Start(const std::string&) override { StartTask(Begin(), LifeTime::App); }
  void Load(AdKind kind, const std::string&) override { StartTask(FinishLoading(kind), LifeTime::App); }
  bool IsReady(AdKind) const override { return true; }
  void Show(AdKind kind) override {
    _framesLeft = 2 * StepsPerSecond;
    _frameSubscription = engine::Loop::Instance()->BeforeFrame.Subscribe([this, kind] {
      if (--_framesLeft == 0) End(kind);
    });
  }
  void ShowBanner(const std::string&, bool) override {}
  void SetUserId(const std::string&) override {}

 private:
  static engine::Routine Begin() {
    co_await engine::NextFrame();
    AdMediationAgent::OnInitialised();
  }
  static engine::Routine FinishLoading(AdKind kind) {
    co_await engine::NextFrame();
    AdMediationAgent::OnLoaded(kind);
  }
  void End(AdKind kind) const {
    engine::Loop::Instance()->BeforeFrame.Unsubscribe(_frameSubscription);
    if (kind == AdKind::Rewarded) AdMediationAgent::OnReward();
    AdMediationAgent::OnHidden(kind);
  }

  uint64_t _frameSubscription = 0;
  int _framesLeft = 0;
};

// Calls the service. Returns false if there is none or the call fails.
bool CallService(const std::function<void(AdService&)>& call) {
  AdService* service = AdMediationAgent::Service->get();
  return service && engine::RunGuarded("Adverts", [&] { call(*service); });
}

std::string AdUnit(AdKind kind) {
  return Key(kind == AdKind::Interstitial ? "InterstitialAdUnit" : "RewardedAdUnit");
}

engine::Routine LoadLater(AdKind kind, float seconds) {
  co_await engine::Seconds(seconds);
  (*AdMediationAgent::Service)->Load(kind, AdUnit(kind));
}

// Returns the maximum number of seconds for which an advert pauses the game. Rewarded videos get more time,
// because some services send the reward only when the player closes the video.
int MaxPauseSeconds(AdKind kind) { return (kind == AdKind::Rewarded ? 10 : 2) * 60; }
constexpr int MaxPauseSecondsAfterReturn = 5;

engine::PerRun<engine::RoutineHandle> advertTimeout;
// Ends the advert if the service never reports its end. The game is paused for at most MaxPauseSeconds.
// Routines don't run during the pause, so the wait for the next frame lasts until the pause is over.
engine::Routine EndAfterTimeout(AdKind kind) {
  co_await engine::NextFrame();
  AdMediationAgent::OnHidden(kind);
}

// Pauses game time until ResumeGame is called, or at most for this time.
void PauseGame(int maxSeconds) { engine::Loop::Instance()->PausedStepsLeft = maxSeconds * StepsPerSecond; }

void LimitPause(int seconds) {
  int& pause = engine::Loop::Instance()->PausedStepsLeft;
  pause = std::min(pause, seconds * StepsPerSecond);
}

void ResumeGame() {
  advertTimeout->Stop();
  engine::Loop::Instance()->PausedStepsLeft = 0;
}

const char* Name(AdKind kind) { return kind == AdKind::Interstitial ? "Interstitial" : "Rewarded"; }

}  // namespace

bool AdMediationAgent::HasService() { return Simulated || (*Service && !Key("Adverts").empty()); }

bool AdMediationAgent::InitSDK() {
  if (!HasService()) {
    Service = nullptr;  // can't show adverts without its key
    return false;
  }
  if (!*Service) Service = std::make_shared<SimulatedAds>();
  CallService([](AdService& service) { service.Start(Key("Adverts")); });
  return true;
}

void AdMediationAgent::Load(AdKind kind) {
  CallService([kind](AdService& service) { service.Load(kind, AdUnit(kind)); });
}

bool AdMediationAgent::Show(AdKind kind) {
  bool isReady = false;
  CallService([&](const AdService& service) { isReady = service.IsReady(kind); });
  if (!isReady) return false;
  advertTimeout->Stop();
  PauseGame(MaxPauseSeconds(kind));
  advertTimeout = StartTask(EndAfterTimeout(kind), LifeTime::App);
  _shownAt = engine::Clock::Current().SecondsSinceStart();
  const bool isShown = CallService([kind](AdService& service) { service.Show(kind); });
  if (!isShown) {
    ResumeGame();
    Load(kind);
  }
  return isShown;
}

void AdMediationAgent::ShowBanner(bool shown) {
  CallService([shown](AdService& service) { service.ShowBanner(Key("BannerAdUnit"), shown); });
}

void AdMediationAgent::SetUserId(const std::string& userId) {
  CallService([&](AdService& service) { service.SetUserId(userId); });
}

void AdMediationAgent::OnPause(bool paused) {
  constexpr double maxDelay = 3;  // seconds from showing an advert to the pause that it causes
  if (paused)
    _hasPausedGame = engine::Clock::Current().SecondsSinceStart() - *_shownAt < maxDelay;
  else if (*_hasPausedGame)
    LimitPause(MaxPauseSecondsAfterReturn);
}

// --- Called by the service ---

void AdMediationAgent::OnInitialised() {
  Load(AdKind::Interstitial);
  Load(AdKind::Rewarded);
}

void AdMediationAgent::OnLoaded(AdKind kind) { _failures[int(kind)] = 0; }

void AdMediationAgent::OnLoadFailed(AdKind kind, int errorCode) {
  LogManager::Debug(LogTags::BaseModule, "Cannot load the {0} advert: {1}", Name(kind), errorCode);
  int& failures = *_failures[int(kind)];
  StartTask(LoadLater(kind, float(RetrySeconds[failures])), LifeTime::App);
  failures = std::min(failures + 1, int(std::size(RetrySeconds)) - 1);
  AdvertisingManager::OnLoadFailed(kind);
}

void AdMediationAgent::OnDisplayFailed(AdKind kind, int errorCode) {
  LogManager::Debug(LogTags::BaseModule, "Cannot show the {0} advert: {1}", Name(kind), errorCode);
  ResumeGame();
  Load(kind);
  if (kind == AdKind::Rewarded)
    AdvertisingManager::OnRewardDisplayFailed();
  else
    AdvertisingManager::OnInterDisplayFailed();
}

void AdMediationAgent::OnHidden(AdKind kind) {
  ResumeGame();
  Load(kind);
  if (kind == AdKind::Rewarded)
    AdvertisingManager::OnRewardClose();
  else
    AdvertisingManager::OnInterClose();
}

// Shortens the time for which the game stays paused. Once the player has earned the reward, the video is
// nearly over.
void AdMediationAgent::OnReward() {
  LimitPause(MaxPauseSeconds(AdKind::Interstitial));
  AdvertisingManager::OnRewardComplete();
}

}  // namespace game
