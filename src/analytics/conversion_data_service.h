// Data from the attribution service about how the game was installed.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/per_run.h"

namespace game {

struct AttributionConversionData {
  std::string af_status;  // "Organic" if the player didn't come through a campaign
};

// Starts the attribution service, whose library then calls ConversionDataService. If SimulatedStatus is set,
// the call is simulated instead.
struct ConversionSdkController {
  static void Init();
  // For manual testing: the `af_status` to simulate, such as "Non-organic".
  static inline engine::PerRun<std::string> SimulatedStatus;
};

// Receives data from the attribution service.
struct ConversionDataService {
  // Called by the service's library when it knows how the player found the game. `conversionData`: a JSON
  // object. Only the first valid one counts. The game waits for this call if the player is new, so pass
  // {"af_status": "Organic"} if nothing is known.
  static void HandleReceiveConversionData(std::string_view conversionData);
  static inline engine::PerRun<std::optional<AttributionConversionData>> LastConversionData;

  // Called by the service's library to open a link to the game's page in the store.
  static void OpenStoreLink(const std::string& link);
  // Returns whether a link leads to a web page or the store, and not to another app.
  static bool IsWebOrStoreLink(std::string_view link);
};

}  // namespace game
