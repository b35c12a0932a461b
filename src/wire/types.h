// What fields can hold, and how numbers travel: each as one unsigned 64-bit value.
#pragma once

#include <concepts>
#include <cstdint>
#include <stdexcept>
#include <type_traits>

namespace wire {

// What is wrong with the bytes that are read or with the message that is written.
struct Error : std::runtime_error {
  using std::runtime_error::runtime_error;
};

template <class T>
concept Number =
    std::same_as<T, int32_t> || std::same_as<T, int64_t> || std::same_as<T, bool> || std::is_enum_v<T>;

template <class M>
concept Message = requires(M message) { message.UnknownFields; };

// The values that an enumeration may hold on the wire: 0 to Last. Each one tells its own:
//   constexpr EnumRange RangeOf(ClStatusType) { return {"ClStatusType", 3}; }
struct EnumRange {
  const char* Name;
  int32_t Last;

  void Check(int32_t value) const;
};

// For what newer servers add to: a value that this game doesn't know is read as it came, so that it makes
// nothing else around it unreadable.
struct AnyValue {
  void Check(int32_t) const {}
};

template <class E>
  requires std::is_enum_v<E>
E Checked(E value) {
  RangeOf(E{}).Check(static_cast<int32_t>(value));
  return value;
}

// Negative numbers are extended to 64 bits.
template <Number T>
uint64_t ToVarint(T value) {
  if constexpr (std::is_enum_v<T>) return static_cast<uint64_t>(Checked(value));
  return static_cast<uint64_t>(value);
}

// A number of 32 bits takes the lower half.
template <Number T>
T FromVarint(uint64_t bits) {
  if constexpr (std::is_enum_v<T>) return Checked(static_cast<T>(static_cast<int32_t>(bits)));
  return static_cast<T>(bits);
}

}  // namespace wire
