// Bytes as plain letters.
#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace engine {

std::string ToBase64(std::string_view bytes);
// None when the text is nothing that ToBase64 makes.
std::optional<std::string> FromBase64(std::string_view text);

}  // namespace engine
