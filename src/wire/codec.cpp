#include "wire/codec.h"

namespace wire {

namespace {
constexpr size_t LengthBytes = 4;
}

void WriteLength(std::string& file) {
  const size_t length = file.size() - LengthBytes;
  for (size_t i = 0; i < LengthBytes; ++i) file[i] = char(length >> 8 * (LengthBytes - 1 - i));
}

std::string_view StripLength(std::string_view file) {
  if (file.size() < LengthBytes) throw Error("The file ends inside its length field");
  size_t length = 0;
  for (char byte : file.substr(0, LengthBytes)) length = length << 8 | uint8_t(byte);
  file.remove_prefix(LengthBytes);
  if (length > file.size()) throw Error("The file is shorter than its length field says");
  return file.substr(0, length);
}

}  // namespace wire
