// Types of message fields, and the conversion of numbers to the unsigned 64-bit values that are sent.
#pragma once

#include <concepts>
#include <cstdint>
#include <stdexcept>
#include <string>
#include <type_traits>

namespace wire {

// Thrown if a message can't be decoded or encoded, or if its contents are invalid.
struct Error : std::runtime_error {
  using std::runtime_error::runtime_error;
};

template <class T>
concept Number =
    std::same_as<T, int32_t> || std::same_as<T, int64_t> || std::same_as<T, bool> || std::is_enum_v<T>;

template <class M>
concept Message = requires(M message) { message.UnknownFields; };

// The valid values of an enumeration: 0 to Last. Each enumeration defines its range:
//   constexpr EnumRange RangeOf(ClStatusType) { return {"ClStatusType", 3}; }
struct EnumRange {
  const char* Name;
  int32_t Last;

  void Check(int32_t value) const {
    if (value < 0 || value > Last) throw Error(std::string(Name) + " has no value " + std::to_string(value));
  }
};

// Accepts all values. Used for enumerations that newer servers may extend, so that the rest of the message
// can still be read.
struct UnlimitedRange {
  void Check(int32_t) const {}
};

template <class E>
  requires std::is_enum_v<E>
E Checked(E value) {
  RangeOf(E{}).Check(static_cast<int32_t>(value));
  return value;
}

// Converts a number to the 64 bits that are sent. Negative numbers are sign-extended.
template <Number T>
uint64_t ToVarint(T value) {
  if constexpr (std::is_enum_v<T>) return static_cast<uint64_t>(Checked(value));
  return static_cast<uint64_t>(value);
}

// Converts received bits to a number. For 32-bit numbers, ignores the upper half.
template <Number T>
T FromVarint(uint64_t bits) {
  if constexpr (std::is_enum_v<T>) return Checked(static_cast<T>(static_cast<int32_t>(bits)));
  return static_cast<T>(bits);
}

}  // namespace wire
