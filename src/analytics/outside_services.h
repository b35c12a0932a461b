// Sends events to the libraries of external services, and writes them to the log.
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/per_run.h"

namespace game {

using Parameters = std::vector<std::pair<std::string, std::string>>;

// Sends an event to a service. `service`: the name of its key in keys.json. Does nothing if there is no key.
void SendToService(std::string_view service, std::string_view event, const Parameters& parameters = {});
// Passes events on to the libraries. Empty in this build.
inline engine::PerRun<std::function<decltype(SendToService)>> SendToLibrary;

}  // namespace game
