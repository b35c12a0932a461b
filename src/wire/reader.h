// Reads the fields of a message from its bytes. codec.h explains the kinds of fields.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "wire/types.h"

namespace wire {

class Reader {
 public:
  explicit Reader(std::string_view bytes) : _next(bytes.data()), _end(_next + bytes.size()) {}

  // Reads all fields. A single call of message.Fields is enough if they arrive in the order in which the
  // message lists them. Otherwise, it is called again for the rest.
  template <Message M>
  void Fields(M& message) {
    for (NextField(); _number != 0;) {
      const char* const start = _start;
      message.Fields(*this);
      if (_start == start) StoreUnknownField(message.UnknownFields);
    }
  }

  template <Number T>
  void Required(int number, T& value) {
    for (; _number == number; NextField()) value = FromVarint<T>(ReadNumber());
  }
  void Required(int number, std::optional<std::string>& text) {
    for (; _number == number; NextField()) text = ReadBytes();
  }
  template <Message M>
  void Required(int number, std::optional<M>& message) {
    for (; _number == number; NextField()) Reader(ReadBytes()).Fields(message ? *message : message.emplace());
  }

  template <Number T>
  void Optional(int number, T& value) {
    Required(number, value);
  }
  void Optional(int number, std::string& text) {
    for (; _number == number; NextField()) text = ReadBytes();
  }
  template <Message M>
  void Optional(int number, std::optional<M>& message) {
    Required(number, message);
  }

  template <Number T>
  void Repeated(int number, std::vector<T>& list) {
    for (; _number == number; NextField()) {
      if (_type != Type::Bytes) {
        list.push_back(FromVarint<T>(ReadNumber()));
        continue;
      }
      Reader packed(ReadBytes());
      while (packed._next != packed._end) list.push_back(FromVarint<T>(packed.Varint()));
    }
  }
  void Repeated(int number, std::vector<std::string>& list) {
    for (; _number == number; NextField()) list.emplace_back(ReadBytes());
  }
  template <Message M>
  void Repeated(int number, std::vector<M>& list) {
    for (; _number == number; NextField()) Reader(ReadBytes()).Fields(list.emplace_back());
  }

  void Bytes(int number, std::optional<std::string>& bytes) {
    for (; _number == number; NextField()) (bytes ? *bytes : bytes.emplace()) += ReadBytes();
  }

 private:
  enum class Type : uint8_t { Varint, Fixed64, Bytes, Group, GroupEnd, Fixed32 };

  // Reads the header of the next field. At the end of the bytes, sets the field number to 0.
  void NextField() {
    _start = _next;
    _number = 0;
    if (_next != _end) ReadHeader();
  }
  void ReadHeader();
  uint64_t ReadNumber() {
    if (_type != Type::Varint) Fail("invalid wire type for a number");
    return Varint();
  }
  std::string_view ReadBytes() {
    if (_type != Type::Bytes) Fail("invalid wire type for a text or message");
    return Next(Varint());
  }
  uint64_t Varint() {
    const bool isShort = _next != _end && uint8_t(*_next) < 0x80;
    return isShort ? uint8_t(*_next++) : ReadLongVarint();
  }
  uint64_t ReadLongVarint();
  // Returns the next `length` bytes. Fails if there are fewer. Callers allocate memory only afterwards, so an
  // invalid length can't cause a huge allocation.
  std::string_view Next(uint64_t length) {
    if (length > uint64_t(_end - _next)) Fail("the length exceeds the remaining data");
    _next += length;
    return {_next - length, size_t(length)};
  }
  void StoreUnknownField(std::string& unknownFields);
  void SkipValue(int depth);
  void SkipGroup(int depth);
  [[noreturn]] void Fail(const char* reason) const;

  const char* _next;
  const char* _end;
  const char* _start = nullptr;  // start of the current field
  int _number = 0;
  Type _type = Type::Varint;
};

}  // namespace wire
