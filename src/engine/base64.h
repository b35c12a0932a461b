// Converts bytes to Base64 text and back.
#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace engine {

std::string ToBase64(std::string_view bytes);
// Decodes Base64 text. Returns nothing if the text is invalid or lacks the padding at its end.
std::optional<std::string> FromBase64(std::string_view text);

}  // namespace engine
