// What only the libraries of a phone can do. Its build hands them over in main.cpp, which has to include
// SDL.h on a phone:
//   engine::SetAssetsFolder(folder);  // where it isn't "assets" beside the program; they have to be files
//   return game::RunProgram(count, arguments, {.Adverts = std::make_shared<OurAdverts>()});
// Options among the arguments tell where the player's data lie (--data) and what a notch covers (--notch).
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

// All may be missing. A service is only used with its key (shell/addresses.h), the store also without, and
// may be started twice in a run. The game calls them on the main thread, which called RunProgram: some phones
// have another for windows. Only AnalyticsFacade::SendEvent is called on a thread of its own.
// Answers come on the main thread: engine::Loop::OnMainThread takes them there from any other.
struct Platform {
  std::shared_ptr<AdService> Adverts;          // without it, there are none, nor videos that pay
  std::shared_ptr<BillingLibrary> Store;       // without it, nothing is sold
  std::shared_ptr<FacebookWindows> Facebook;   // without it, nobody signs in there
  std::shared_ptr<AnalyticsFacade> Analytics;  // without it, events only stand in the log
  // Statistics, Facebook's events and campaigns, with the parameters of TellService. Without it, no campaign
  // learns whom it has brought, and nobody gets into cash mode (analytics/conversion_data_service.h).
  std::function<decltype(TellService)> Services;
  // Made once the player's data are open. Without it, there are no notifications, nobody looks for an account
  // in the player's cloud (where so far nothing is put), the game asks for ratings with its own dialog, and
  // nobody learns what phone it is.
  std::function<std::unique_ptr<TessaryNativeTools>()> Device;
};

}  // namespace game
