// When adverts are shown, and what their videos pay for.
#pragma once

#include <string>
#include <string_view>

#include "engine/per_run.h"
#include "shell/survivor.h"

namespace game {

// Without an advert service there are none, and nothing happens.
class AdvertisingManager {
 public:
  // Whether there can be adverts at all; without them, no video should be offered.
  static bool HasAdverts();

  // Whether a level of that number may come with adverts.
  static bool CanShowInterstitialWhenCompleteLevel(int level) {
    return level >= 20 || (level > 10 && level % 2 == 1);
  }
  // Shows an advert over the whole screen when one is ready. `placement` names the occasion.
  static void ShowInterstitialButtonClicked(std::string_view placement);
  // Shows a video for which the player is rewarded, and tells whether one was ready.
  static bool ShowRewardedVideoButtonClicked(std::string_view placement);
  // What the video that is shown now pays for: "Lives", "Coins", "Cash" or "Moves". Set before it is asked
  // for.
  static inline engine::PerRun<std::string> rewardedPlacementName{"None"};
  // The banner below the board.
  static void ShowBannerButtonClicked();
  static void HideBannerButtonClicked();

  // An advert covers the screen.
  static inline engine::PerRun<bool> adShowNow{false};

  // --- Told by AdMediationAgent ---

  static void OnLoadFailed(bool rewarded);
  static void OnInterClose();
  // The video was seen to its end. Its closing follows.
  static void OnRewardComplete();
  static void OnRewardClose();
  static void OnRewardDisplayFailed();
};

// Starts the adverts, and shows one to a player who comes back after a while.
class AdvertisingInit : public Survivor<AdvertisingInit> {
 public:
  // Does nothing without an advert service.
  static void Init();
  void OnPause(bool paused) override;

 private:
  // Of the last pause or return, by the time of day: other clocks stop while the device sleeps.
  int64_t _time = 0;
  bool _isNotShowAd = false;  // an advert has put the game away
};

}  // namespace game
