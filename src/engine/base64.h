// Converts bytes to Base64 text and back.
#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace engine {

std::string ToBase64(std::string_view bytes);
// Decodes a Base64 text. Returns nothing if it is invalid. The padding at its end is required.
std::optional<std::string> FromBase64(std::string_view text);

}  // namespace engine
