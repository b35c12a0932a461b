// How the game was installed, as the attribution service tells it.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/per_run.h"

namespace game {

struct AttributionConversionData {
  std::string af_status;  // "Organic", or through a campaign
};

// Starts the service: its library hears "start", and answers to ConversionDataService. In a trial that gives
// the answer it hears nothing.
struct ConversionSdkController {
  static void Init();
  // For trials: what it answers for `af_status`, like "Non-organic".
  static inline engine::PerRun<std::string> TrialStatus;
};

// Takes what it tells.
struct ConversionDataService {
  // A JSON object. Only the first one that can be read reaches SignalBus::Attribution. A new player waits for
  // it; {"af_status": "Organic"} says that nothing is known.
  static void HandleReceiveConversionData(std::string_view conversionData);
  static inline engine::PerRun<std::optional<AttributionConversionData>> LastConversionData;

  // A link to the game's page in the store: opens it.
  static void HandleStoreLink(const std::string& link);
  // Whether a link leads to a page or into the store, and not into any other program.
  static bool IsStoreLink(std::string_view link);
};

}  // namespace game
