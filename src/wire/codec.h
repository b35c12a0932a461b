// Messages to bytes and back: the game server's messages, level records and cache files, all in the Protocol
// Buffers wire format.
//
// A message is a plain struct that lists its fields once, in ascending order of their numbers. Both
// directions use that list:
//
//   struct PingResponseMessage {
//     int64_t serverTime = 0;
//     int32_t syncId = 0;
//     std::string UnknownFields;
//
//     void Fields(auto& field) {
//       field.Required(1, serverTime);
//       field.Optional(2, syncId);
//     }
//   };
//
// How a field is written:
//   Required   numbers always, also 0; texts (std::optional<std::string>) and messages when there is one
//   Optional   numbers unless 0; texts (std::string) unless empty; messages when there is one
//   Repeated   one field per element
//   Bytes      when there are any, also when empty; a second field adds to the first one's bytes
// Reading requires nothing: what is missing keeps its starting value. A field that comes twice replaces a
// number or a text and completes a message. Fields that the list doesn't know are kept in UnknownFields, as
// they came, and written after the others.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "wire/reader.h"
#include "wire/writer.h"

namespace wire {

// The bytes of a message. Throws Error when an enumeration holds a value that it doesn't have.
template <class M>
std::string Write(const M& message) {
  std::string bytes;
  Writer(bytes).Fields(message);
  return bytes;
}

// The message that the bytes hold, read into `message`. Throws Error when they are cut short or malformed.
template <class M>
M Read(std::string_view bytes, M message = {}) {
  Reader(bytes).Fields(message);
  return message;
}

// What the two functions below do with the first four bytes of a file.
void PutLength(std::string& file);
std::string_view TakeLength(std::string_view file);

// The form of files: four bytes with the length, the most significant first, then the message. engine::Files
// puts them in place in one step.
template <class M>
std::string WriteWithLength(const M& message) {
  std::string bytes(4, '\0');
  Writer(bytes).Fields(message);
  PutLength(bytes);
  return bytes;
}

// The message in a file of that form, or none when the file is empty. Whatever follows the message is
// ignored.
template <class M>
std::optional<M> ReadWithLength(std::string_view file) {
  if (file.empty()) return {};
  return Read<M>(TakeLength(file));
}

// The value of an enumeration on its own, which travels like a message with one field.
template <class E>
struct Single {
  E Value{};
  std::string UnknownFields;

  void Fields(auto& field) { field.Required(1, Value); }
};

}  // namespace wire
