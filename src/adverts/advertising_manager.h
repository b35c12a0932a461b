// When adverts are shown, and what their videos pay for.
#pragma once

#include <functional>
#include <string_view>

#include "engine/per_run.h"
#include "engine/routine.h"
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
  // Shows a video for which the player is rewarded, and tells whether one was ready. When it is over, `ended`
  // is told once whether it was seen to its end; the dialog that asked may be gone by then.
  static bool ShowRewardedVideoButtonClicked(std::string_view placement,
                                             std::function<void(bool seen)> ended = {});
  // The banner below the board.
  static void ShowBannerButtonClicked();
  static void HideBannerButtonClicked();

  // An advert covers the screen.
  static bool IsShown() { return _isShown; }

  // --- Told by AdMediationAgent ---

  static void OnLoadFailed(bool rewarded);
  static void OnInterClose();
  static void OnInterDisplayFailed() { _isShown = false; }
  // The video was seen to its end. Some services tell that only after its closing.
  static void OnRewardComplete();
  static void OnRewardClose();
  static void OnRewardDisplayFailed();

 private:
  static void EndVideo(bool seen);
  static engine::Routine EndUnseen(int video);

  static inline engine::PerRun<bool> _isShown{false};
  static inline engine::PerRun<std::function<void(bool)>> _videoEnded;
  static inline engine::PerRun<int> _videos;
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
  bool _isNotShowAd = false;  // an advert or the store has put the game away
};

}  // namespace game
