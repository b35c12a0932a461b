// Shows adverts, and tells callers whether the player has earned the reward of a video.
#pragma once

#include <functional>
#include <string_view>

#include "engine/per_run.h"
#include "engine/routine.h"
#include "shell/persistent_singleton.h"

namespace game {

enum class AdKind;

// Shows adverts. Without an advert service, the functions do nothing.
class AdvertisingManager {
 public:
  // Whether an advert service is configured. If not, the game shouldn't offer videos.
  static bool HasAdverts();

  // Whether adverts may be shown before, during or after this level.
  static bool CanShowInterstitialWhenCompleteLevel(int level) {
    return level >= 20 || (level > 10 && level % 2 == 1);
  }
  // Shows an interstitial if one is ready. `placement`: name for analytics, such as "inter_level_quit".
  static void ShowInterstitialButtonClicked(std::string_view placement);
  // Shows a rewarded video. Returns false if none is ready. After the video, `onEnded` is called once, even
  // if the dialog that offered the video is gone. `watched`: whether the player watched the video to the end.
  static bool ShowRewardedVideoButtonClicked(std::string_view placement,
                                             std::function<void(bool watched)> onEnded = {});
  // Show and hide the banner below the board.
  static void ShowBannerButtonClicked();
  static void HideBannerButtonClicked();

  // Whether an advert covers the screen.
  static bool IsAdvertShown() { return _isAdvertShown; }

  // --- Called by AdMediationAgent ---

  static void OnLoadFailed(AdKind kind);
  static void OnInterClose();
  static void OnInterDisplayFailed() { _isAdvertShown = false; }
  // Called when the player has watched the video to the end. Some services report this only after the video
  // was closed.
  static void OnRewardComplete();
  static void OnRewardClose();
  static void OnRewardDisplayFailed();

 private:
  static void ReportVideoEnd(bool watched);
  static engine::Routine ReportVideoEndLater(int video);

  static inline engine::PerRun<bool> _isAdvertShown{false};
  static inline engine::PerRun<std::function<void(bool)>> _onVideoEnded;
  static inline engine::PerRun<int> _videoCount;
};

// Starts the advert service, and shows an interstitial when the player returns after more than 15 seconds.
class AdvertisingInit : public PersistentSingleton<AdvertisingInit> {
 public:
  // Starts the advert service, if there is one.
  static void Init();
  void OnPause(bool paused) override;

 private:
  // When the game was last paused or resumed, by the device's clock. Other clocks stop while the device
  // sleeps.
  int64_t _lastPauseChange = 0;
  // Whether an advert, the store or a login has sent the game to the background. The player then sees no
  // advert when they return.
  bool _skipsNextAdvert = false;
};

}  // namespace game
