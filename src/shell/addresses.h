// Where the outside services are, and the keys that open them.
#pragma once

#include <string>
#include <string_view>

namespace game {

// The address of a service from assets/addresses.json, which lists them all. Empty while none is set, or an
// unsafe one: then the service fails at once and nothing is sent.
std::string Address(std::string_view service);
// That of something below it, with one slash between them, whether or not either of them has it.
std::string Address(std::string_view service, std::string_view path);
// What a service knows this game by, from assets/keys.json, which lists them all. Empty while none is set:
// then the service isn't started. Keys go to their own service only: never into a log or an event.
std::string Key(std::string_view service);

// Whether something may be fetched from there: with https, and with http from this machine only. Addresses
// that a server names have to pass too.
bool IsSafeAddress(std::string_view address);

// Off in tests and in the town: then a run begins without any address or key, whatever the two files say.
inline bool ReadsServices = true;

// Set an address or a key for the rest of the run.
void SetAddress(std::string_view service, std::string address);
void SetKey(std::string_view service, std::string key);

}  // namespace game
