#include "wire/reader.h"

namespace wire {

namespace {
constexpr int MaxGroupDepth = 64;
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

}  // namespace wire
