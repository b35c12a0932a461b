// Adverts. There are none as long as no advert service is connected.
#pragma once

#include <string>
#include <string_view>

#include "engine/per_run.h"

namespace game {

struct AdvertisingManager {
  // Whether a level of that number may come with adverts.
  static bool CanShowInterstitialWhenCompleteLevel(int level) {
    return level >= 20 || (level > 10 && level % 2 == 1);
  }
  // Shows an advert over the whole screen when one is ready. `placement` names the occasion.
  static void ShowInterstitialButtonClicked(std::string_view placement) {}
  // Shows a video for which the player is rewarded, and tells whether one was ready.
  static bool ShowRewardedVideoButtonClicked(std::string_view placement) { return false; }
  // What the video that is shown now pays for.
  static inline engine::PerRun<std::string> rewardedPlacementName;
  // The banner below the board.
  static void ShowBannerButtonClicked() {}
  static void HideBannerButtonClicked() {}
};

}  // namespace game
