#include "engine/web_socket_frames.h"

#include <algorithm>
#include <stdexcept>
#include <utility>

namespace engine {
namespace {

// Bits in the header of a frame. First byte: a flag for the last frame of a message, three unused bits, and
// the FrameKind. Second byte: a flag for masked content, and the length. The two highest lengths mean that
// the real length follows in 2 or 8 bytes.
constexpr uint8_t FinalFlag = 0x80, ReservedBits = 0x70, KindBits = 0x0F, MaskFlag = 0x80, LengthBits = 0x7F;
constexpr uint8_t TwoByteLength = 126, EightByteLength = 127;

constexpr uint64_t MaxFrameLength = 1 << 28;

void AppendNumber(std::string& bytes, uint64_t number, int size) {
  for (int bits = 8 * (size - 1); bits >= 0; bits -= 8) bytes += char(number >> bits);
}

// Whether frames of this kind may come between the frames of a message.
bool IsControl(FrameKind kind) { return kind >= FrameKind::Close; }

bool IsKnown(FrameKind kind) {
  return kind <= FrameKind::Binary || (IsControl(kind) && kind <= FrameKind::Pong);
}

}  // namespace

std::string ToFrame(FrameKind kind, std::string_view content, uint32_t mask) {
  std::string frame(1, char(FinalFlag | uint8_t(kind)));
  if (content.size() < TwoByteLength) {
    frame += char(MaskFlag | content.size());
  } else {
    const bool isShort = content.size() <= 0xFFFF;
    frame += char(MaskFlag | (isShort ? TwoByteLength : EightByteLength));
    AppendNumber(frame, content.size(), isShort ? 2 : 8);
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

uint64_t FrameReader::ReadBigEndian(size_t at, size_t size) const {
  uint64_t number = 0;
  for (size_t i = at; i < at + size; ++i) number = number << 8 | uint8_t(_bytes[i]);
  return number;
}

// Reads the header of the next frame. Returns false if it hasn't arrived yet.
bool FrameReader::ReadHeader() {
  if (_bytes.size() < _read + 2) return false;
  const uint8_t first = uint8_t(_bytes[_read]), second = uint8_t(_bytes[_read + 1]);
  uint64_t length = second & LengthBits;
  const size_t lengthBytes = length == TwoByteLength ? 2 : length == EightByteLength ? 8 : 0;
  if (_bytes.size() < _read + 2 + lengthBytes) return false;
  if (lengthBytes > 0) length = ReadBigEndian(_read + 2, lengthBytes);

  const auto kind = FrameKind(first & KindBits);
  const bool isLast = first & FinalFlag, continuesMessage = kind == FrameKind::Continuation;
  const bool hasInvalidBits = (first & ReservedBits) || (second & MaskFlag) || !IsKnown(kind);
  // Control frames are short and never split. All others begin a message, or continue the current one.
  const bool isOutOfOrder =
      IsControl(kind) ? !isLast || lengthBytes > 0 : continuesMessage != _message.has_value();
  if (hasInvalidBits || isOutOfOrder) throw std::runtime_error("malformed frame");
  if (length > MaxFrameLength) throw std::runtime_error("the frame is too long");

  _read += 2 + lengthBytes;
  _frame = {kind, isLast, length};
  if (IsControl(kind)) {
    _control.clear();
  } else if (!continuesMessage) {
    _message = {kind, {}};
    // ReadText begins outside strings.
    _stringStart = 0;
    _escaped = _isSkipping = false;
  }
  return true;
}

std::optional<SocketMessage> FrameReader::Next() {
  while (_frame || ReadHeader()) {
    const size_t size = size_t(std::min<uint64_t>(_frame->BytesLeft, _bytes.size() - _read));
    ReadContent(std::string_view(_bytes).substr(_read, size));
    _read += size;
    _frame->BytesLeft -= size;
    if (_frame->BytesLeft > 0) return {};  // the rest of the frame hasn't arrived yet
    const Frame done = *std::exchange(_frame, {});
    if (IsControl(done.Kind)) return SocketMessage{done.Kind, std::move(_control)};
    if (done.IsLast) return std::exchange(_message, {});
  }
  return {};
}

void FrameReader::ReadContent(std::string_view bytes) {
  if (IsControl(_frame->Kind)) {
    _control += bytes;
    return;
  }
  if (_message->Kind == FrameKind::Text)
    ReadText(bytes);
  else
    _message->Content += bytes;
  if (_message->Content.size() > MaxMessageLength) throw std::runtime_error("the message is too long");
}

// Adds a piece of a JSON text to the message. If a string in it gets too long, removes the beginning of that
// string and skips the rest, so that an empty string remains.
void FrameReader::ReadText(std::string_view bytes) {
  std::string& text = _message->Content;
  for (const char c : bytes) {
    const bool isInString = _stringStart > 0;
    const bool isQuotationMark = c == '"' && !_escaped;
    if (isQuotationMark) _isSkipping = false;
    if (!_isSkipping) text += c;
    _escaped = isInString && c == '\\' && !_escaped;
    if (isQuotationMark) {
      _stringStart = isInString ? 0 : text.size();
    } else if (isInString && text.size() - _stringStart > MaxStringLength) {
      text.resize(_stringStart);
      _isSkipping = true;
    }
  }
}

}  // namespace engine
