// Services that need the native SDKs of a phone. A build for phones needs its own main.cpp, which has to
// include SDL.h and passes the services to the game:
//   SDL_SetHint(SDL_HINT_ORIENTATIONS, "Portrait");  // without this, the game rotates on Android
//   SDL_SetHint(SDL_HINT_AUDIO_CATEGORY, "AVAudioSessionCategoryAmbient");  // obeys the iPhone's mute switch
//   engine::SetAssetsFolder(folder);  // unless it is "assets" beside the program
//   return game::RunProgram(count, arguments, {.Adverts = std::make_shared<OurAdverts>()});
// The arguments contain the folder for the player's data (--data) and the height of a notch (--notch). Assets
// inside an Android package can't be read: copy them to a folder first. Phones have no root certificates for
// libcurl: ship a file with them, and set its path when you build libcurl (CURL_CA_BUNDLE). On iOS, the path
// has to be relative to the app's folder.
//
// The game never asks for the player's consent to the use of their data. Ask before you call RunProgram, and
// pass only the services that the player has agreed to.
#pragma once

#include <functional>
#include <memory>

#include "adverts/ad_mediation_agent.h"
#include "analytics/lumo_analytics.h"
#include "analytics/outside_services.h"
#include "shell/tessary_native_tools.h"
#include "social/friends/facebook_session.h"
#include "store/billing_proxy.h"

namespace game {

// Services of the phone. All members are optional. All except Store and Device also need a key
// (shell/addresses.h), or else they aren't used. Services must tolerate being started more than once in a
// run. The game calls the services on its main thread, which is the thread that called RunProgram but not
// always the system's UI thread. The only exception is AnalyticsFacade::SendEvent, which is called on a
// thread of its own. Responses have to arrive on the main thread: use engine::Loop::RunOnMainThread to pass
// them on from any other thread.
struct Platform {
  std::shared_ptr<AdService> Adverts;          // without it, there are no adverts and no rewarded videos
  std::shared_ptr<BillingLibrary> Store;       // without it, nothing can be bought
  std::shared_ptr<FacebookSdk> Facebook;       // without it, players can't sign in to Facebook
  std::shared_ptr<AnalyticsFacade> Analytics;  // without it, events only go to the log
  // Sends data to the services for statistics, Facebook events and advertising campaigns. Without this
  // function, no installation can be attributed to a campaign, and no player gets into cash mode
  // (analytics/conversion_data_service.h).
  std::function<decltype(SendToService)> Services;
  // Creates the device's services. Called after the player's data has been opened. Without this function,
  // there are no notifications, the game asks for ratings with its own dialog, and the phone's model is
  // unknown.
  std::function<std::unique_ptr<TessaryNativeTools>()> Device;
};

}  // namespace game
