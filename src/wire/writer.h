// Appends the fields of a message to a string of bytes. codec.h explains the kinds of fields.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "wire/types.h"

namespace wire {

class Writer {
 public:
  explicit Writer(std::string& bytes) : _bytes(bytes) {}

  // Writes the known fields of a message, followed by the unknown fields that it was received with.
  template <Message M>
  void Fields(const M& message) {
    const_cast<M&>(message).Fields(*this);  // Fields isn't const, because it is also used for reading
    _bytes += message.UnknownFields;
  }

  template <Number T>
  void Required(int number, const T& value) {
    Field(number, value);
  }
  template <class T>
  void Required(int number, const std::optional<T>& value) {
    if (value) Field(number, *value);
  }

  template <Number T>
  void Optional(int number, const T& value) {
    if (value != T{}) Field(number, value);
  }
  void Optional(int number, const std::string& text) {
    if (!text.empty()) Field(number, text);
  }
  template <Message M>
  void Optional(int number, const std::optional<M>& message) {
    if (message) Field(number, *message);
  }

  template <class T>
  void Repeated(int number, const std::vector<T>& list) {
    for (const T& element : list) Field(number, element);
  }

  void Bytes(int number, const std::optional<std::string>& bytes) { Required(number, bytes); }

 private:
  template <Number T>
  void Field(int number, T value) {
    const uint64_t bits = ToVarint(value);
    Varint(uint64_t(number) << 3);
    Varint(bits);
  }
  void Field(int number, std::string_view text) {
    Varint(uint64_t(number) << 3 | 2);
    Varint(text.size());
    _bytes += text;
  }
  template <Message M>
  void Field(int number, const M& message) {
    Varint(uint64_t(number) << 3 | 2);
    const size_t start = _bytes.size();
    _bytes += '\0';  // replaced by the length when it is known
    Fields(message);
    WriteLength(start);
  }

  void Varint(uint64_t bits) {
    for (; bits >= 0x80; bits >>= 7) _bytes += char(bits | 0x80);
    _bytes += char(bits);
  }
  void WriteLength(size_t start);

  std::string& _bytes;
};

}  // namespace wire
