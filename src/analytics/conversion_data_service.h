// How the game was installed, as the attribution service tells it.
#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/per_run.h"

namespace game {

struct AttributionConversionData {
  std::string af_status;  // "Organic", or through a campaign
};

// Starts the service. This build has no library of it, so it stays silent, unless a trial gives the answer.
struct ConversionSdkController {
  static void Init();
  // Tells it what was done with adverts.
  static void SendRichEvent(std::string_view name,
                            const std::vector<std::pair<std::string, std::string>>& values = {});
  // For trials: what it answers for `af_status`, like "Non-organic".
  static inline engine::PerRun<std::string> TrialStatus;
};

// Takes its answers, JSON objects. Only the first one that can be read reaches SignalBus::Attribution.
struct ConversionDataService {
  static void HandleReceiveConversionData(std::string_view conversionData);

 private:
  static inline engine::PerRun<bool> _received{false};
};

}  // namespace game
