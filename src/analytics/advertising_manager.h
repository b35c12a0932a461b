// Adverts. There are none as long as no advert service is connected.
#pragma once

namespace game {

struct AdvertisingManager {
  // Whether a level of that number may come with adverts.
  static bool CanShowInterstitialWhenCompleteLevel(int level) {
    return level >= 20 || (level > 10 && level % 2 == 1);
  }
  // The banner below the board.
  static void ShowBannerButtonClicked() {}
  static void HideBannerButtonClicked() {}
};

}  // namespace game
