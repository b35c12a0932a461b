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

// Sends an event to a service. Does nothing if keys.json contains no key for `service`.
void SendToService(std::string_view service, std::string_view event, const Parameters& parameters = {});
// Passes events on to the libraries of the external services. If it throws, only this event is lost. This
// build contains no libraries, so the function is empty.
inline engine::PerRun<std::function<decltype(SendToService)>> SendToLibrary;

}  // namespace game
