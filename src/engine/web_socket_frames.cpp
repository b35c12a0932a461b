#include "engine/web_socket_frames.h"

#include <stdexcept>

namespace engine {
namespace {

// The first byte: the last frame of its message, three bits without a use, the kind in the lower half. The
// second one: masked, and the length, or how many bytes tell it.
constexpr uint8_t Last = 0x80, Unused = 0x70, KindBits = 0x0F, Masked = 0x80, LengthBits = 0x7F;
constexpr uint8_t LengthIn2 = 126, LengthIn8 = 127;

void AppendNumber(std::string& bytes, uint64_t number, int size) {
  for (int bits = 8 * (size - 1); bits >= 0; bits -= 8) bytes += char(number >> bits);
}

// Those that may come between the frames of a message.
bool IsControl(FrameKind kind) { return kind >= FrameKind::Close; }

bool IsKnown(FrameKind kind) {
  return kind <= FrameKind::Binary || (IsControl(kind) && kind <= FrameKind::Pong);
}

}  // namespace

std::string ToFrame(FrameKind kind, std::string_view content, uint32_t mask) {
  std::string frame(1, char(Last | uint8_t(kind)));
  if (content.size() < LengthIn2) {
    frame += char(Masked | content.size());
  } else {
    const bool brief = content.size() <= 0xFFFF;
    frame += char(Masked | (brief ? LengthIn2 : LengthIn8));
    AppendNumber(frame, content.size(), brief ? 2 : 8);
  }
  AppendNumber(frame, mask, 4);
  for (size_t i = 0; i < content.size(); ++i) frame += char(content[i] ^ char(mask >> (24 - i % 4 * 8)));
  return frame;
}

void FrameReader::Append(std::string_view bytes) {
  _bytes.erase(0, _read);
  _read = 0;
  _bytes += bytes;
}

uint64_t FrameReader::Number(size_t at, size_t size) const {
  uint64_t number = 0;
  for (size_t i = at; i < at + size; ++i) number = number << 8 | uint8_t(_bytes[i]);
  return number;
}

std::optional<SocketMessage> FrameReader::Next() {
  while (_bytes.size() >= _read + 2) {
    const uint8_t first = uint8_t(_bytes[_read]), second = uint8_t(_bytes[_read + 1]);
    const auto kind = FrameKind(first & KindBits);
    uint64_t length = second & LengthBits;
    const size_t lengthBytes = length == LengthIn2 ? 2 : length == LengthIn8 ? 8 : 0;
    const size_t begin = _read + 2 + lengthBytes;
    if (_bytes.size() < begin) return {};
    if (lengthBytes > 0) length = Number(_read + 2, lengthBytes);

    const bool last = first & Last, begins = kind != FrameKind::Continuation;
    if ((first & Unused) || (second & Masked) || !IsKnown(kind) ||
        (IsControl(kind) && (!last || lengthBytes)) ||
        (!IsControl(kind) && begins == _unfinished.has_value()))
      throw std::runtime_error("a frame that breaks the rules");
    if (length > LongestMessage || (_unfinished && _unfinished->Content.size() + length > LongestMessage))
      throw std::runtime_error("a message that is too long");
    if (_bytes.size() < begin + length) return {};

    std::string content = _bytes.substr(begin, length);
    _read = begin + length;
    if (IsControl(kind)) return SocketMessage{kind, std::move(content)};
    if (begins) _unfinished = {kind, {}};
    _unfinished->Content += content;
    if (last) return std::exchange(_unfinished, {});
  }
  return {};
}

}  // namespace engine
