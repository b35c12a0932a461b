// The SHA-1 digest, as greetings of WebSocket use it. It protects nothing.
#pragma once

#include <string>
#include <string_view>

namespace engine {

// The digest's 20 bytes.
std::string Sha1(std::string_view bytes);

}  // namespace engine
