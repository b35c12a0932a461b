#include "engine/base64.h"

#include <cstdint>

namespace engine {

std::string ToBase64(std::string_view bytes) {
  constexpr std::string_view letters = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
  std::string text;
  for (size_t i = 0; i < bytes.size(); i += 3) {
    uint32_t group = 0;
    for (size_t j = i; j < i + 3; ++j) group = group << 8 | (j < bytes.size() ? uint8_t(bytes[j]) : 0);
    for (int bits = 18; bits >= 0; bits -= 6) text += letters[group >> bits & 63];
  }
  if (const size_t rest = bytes.size() % 3) text.replace(text.size() - 3 + rest, 3 - rest, 3 - rest, '=');
  return text;
}

}  // namespace engine
