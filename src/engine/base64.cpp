#include "engine/base64.h"

#include <cstdint>

namespace engine {
namespace {
constexpr std::string_view letters = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
}

std::string ToBase64(std::string_view bytes) {
  std::string text;
  for (size_t i = 0; i < bytes.size(); i += 3) {
    uint32_t group = 0;
    for (size_t j = i; j < i + 3; ++j) group = group << 8 | (j < bytes.size() ? uint8_t(bytes[j]) : 0);
    for (int bits = 18; bits >= 0; bits -= 6) text += letters[group >> bits & 63];
  }
  if (const size_t rest = bytes.size() % 3) text.replace(text.size() - 3 + rest, 3 - rest, 3 - rest, '=');
  return text;
}

std::optional<std::string> FromBase64(std::string_view text) {
  std::string bytes;
  uint32_t group = 0;
  int bits = 0;
  for (const char letter : text.substr(0, text.find('='))) {
    const size_t value = letters.find(letter);
    if (value == letters.npos) return {};
    group = group << 6 | uint32_t(value);
    if ((bits += 6) < 8) continue;
    bits -= 8;
    bytes += char(group >> bits & 255);
  }
  if (ToBase64(bytes) != text) return {};
  return bytes;
}

}  // namespace engine
