// The libraries of outside services. What they are told stands in the log, too.
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/per_run.h"

namespace game {

using Parameters = std::vector<std::pair<std::string, std::string>>;

// Tells the service of that name (a line of keys.json) of an event. Without its key, it isn't started, and
// nothing happens.
void TellService(std::string_view service, std::string_view event, const Parameters& parameters = {});
// Who passes that on to them; none in this build.
inline engine::PerRun<std::function<decltype(TellService)>> ServiceLibraries;

}  // namespace game
