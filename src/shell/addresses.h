// Where the outside services are.
#pragma once

#include <string>
#include <string_view>

namespace game {

// The address of a service from assets/addresses.json, which lists them all. Empty while none is set: then
// the service fails at once and nothing is sent. Only https counts, except on this machine.
std::string Address(std::string_view service);

// Sets an address for the rest of the run.
void SetAddress(std::string_view service, std::string address);

}  // namespace game
