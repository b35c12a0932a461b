// Converts bytes to readable text ("08 64") and back.
#pragma once

#include <string>
#include <string_view>

namespace support {

inline std::string ToHex(std::string_view bytes) {
  std::string text;
  for (unsigned char byte : bytes) {
    if (!text.empty()) text += ' ';
    for (int digit : {byte >> 4, byte & 15}) text += "0123456789ABCDEF"[digit];
  }
  return text;
}

inline std::string FromHex(std::string_view text) {
  std::string bytes;
  for (size_t i = 0; i < text.size(); i += 3)
    bytes += char(std::stoi(std::string(text.substr(i, 2)), nullptr, 16));
  return bytes;
}

}  // namespace support
