// Bytes as plain letters.
#pragma once

#include <string>
#include <string_view>

namespace engine {

std::string ToBase64(std::string_view bytes);

}  // namespace engine
