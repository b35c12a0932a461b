#include "wire/codec.h"

namespace wire {
namespace {

constexpr size_t LengthBytes = 4;
constexpr int MaxGroupDepth = 64;

}  // namespace

void EnumRange::Check(int32_t value) const {
  if (value < 0 || value > Last) throw Error(std::string(Name) + " has no value " + std::to_string(value));
}

// `start`: position of the byte that was reserved for the length. The message follows it.
void Writer::WriteLength(size_t start) {
  const size_t length = _bytes.size() - start - 1;
  if (length < 0x80) {
    _bytes[start] = char(length);
    return;
  }
  std::string longLength;
  Writer(longLength).Varint(length);
  _bytes.replace(start, 1, longLength);
}

void Reader::ReadHeader() {
  const uint64_t header = Varint();
  const uint64_t number = header >> 3;
  if (number == 0 || number >= 1 << 29) Fail("the next field has an invalid number");
  _number = int(number);
  _type = Type(header & 7);
}

uint64_t Reader::ReadLongVarint() {
  uint64_t bits = 0;
  for (int shift = 0; shift < 70; shift += 7) {
    if (_next == _end) Fail("the data ends inside a number");
    const auto byte = uint8_t(*_next++);
    bits |= uint64_t(byte & 0x7F) << shift;
    if (byte < 0x80) return bits;
  }
  Fail("a number has more than ten bytes");
}

void Reader::StoreUnknownField(std::string& unknownFields) {
  const char* const start = _start;
  SkipValue(0);
  unknownFields.append(start, _next);
  NextField();
}

void Reader::SkipValue(int depth) {
  switch (_type) {
    case Type::Varint:
      Varint();
      return;
    case Type::Fixed64:
      Next(8);
      return;
    case Type::Bytes:
      Next(Varint());
      return;
    case Type::Fixed32:
      Next(4);
      return;
    case Type::Group:
      SkipGroup(depth);
      return;
    default:
      Fail("unknown wire type");
  }
}

void Reader::SkipGroup(int depth) {
  const int group = _number;
  if (depth == MaxGroupDepth) Fail("groups are nested too deeply");
  for (NextField(); _type != Type::GroupEnd; NextField()) {
    if (_number == 0) Fail("the data ends inside a group");
    SkipValue(depth + 1);
  }
  if (_number != group) Fail("unexpected end of a group");
}

void Reader::Fail(const char* reason) const {
  throw Error("Field " + std::to_string(_number) + ": " + reason);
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
