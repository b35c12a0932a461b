// Globally unique ids from the system's random source.
#pragma once

#include <string>

namespace game {

// Returns an id in the usual form with 36 characters.
std::string NewGuid();
// Returns a URL-safe id with 22 characters.
std::string ShortGuid();

}  // namespace game
