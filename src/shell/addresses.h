// Addresses and keys of external services.
#pragma once

#include <string>
#include <string_view>

namespace game {

// Returns the address of a service from assets/addresses.json. If the address is missing or unsafe, returns
// an empty string, and requests to the service fail at once.
std::string Address(std::string_view service);
// Joins the service's address and `path`, with exactly one slash between them.
std::string Address(std::string_view service, std::string_view path);
// Returns the key that identifies this game to a service, from assets/keys.json. If the key is empty, the
// service isn't started, except for the store. Keys are secret: each one is sent only to its own service,
// never to a log or an event.
std::string Key(std::string_view service);

// Whether requests may be sent to this address. Allows all HTTPS addresses, but HTTP only for servers on this
// device. Addresses received from a server must pass this check before they are used.
bool IsSafeAddress(std::string_view address);

// Whether addresses.json and keys.json are used. Off in tests and when all servers are simulated (see
// town/town.h): the game then starts without any address or key.
inline bool LoadsServiceFiles = true;

// Replace an address or a key until the game is closed.
void SetAddress(std::string_view service, std::string address);
void SetKey(std::string_view service, std::string key);

}  // namespace game
