// The libraries of outside services, as this build has them: none. What they would be told stands in the log.
#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace game {

using Parameters = std::vector<std::pair<std::string, std::string>>;

// Tells the service of that name (a line of keys.json) of an event. Without its key, it isn't started, and
// nothing happens.
void TellService(std::string_view service, std::string_view event, const Parameters& parameters = {});

}  // namespace game
