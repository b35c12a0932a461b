// SHA-1 digests, for the WebSocket handshake. They aren't secure.
#pragma once

#include <string>
#include <string_view>

namespace engine {

// Returns the 20 bytes of the digest.
std::string Sha1(std::string_view bytes);

}  // namespace engine
