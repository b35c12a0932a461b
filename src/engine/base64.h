// Converts bytes to Base64 text and back.
#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace engine {

std::string ToBase64(std::string_view bytes);
// Returns nothing if the text isn't valid Base64. The padding at its end is required.
std::optional<std::string> FromBase64(std::string_view text);

}  // namespace engine
