// Converts messages to bytes and back: the game server's messages, level records and cache files, all in the
// Protocol Buffers wire format.
//
// A message is a plain struct that lists its fields once, in ascending order of their numbers. The list is
// used for both reading and writing:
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
// How a field is written (a missing value is never an error, even for Required):
//   Required   numbers always, even 0; strings (std::optional) and messages if they have a value
//   Optional   numbers unless 0; strings (std::string) unless empty; messages if they have a value
//   Repeated   one field per element
//   Bytes      if there is a value, even an empty one
// When reading, all fields may be missing and then keep their default. If a field occurs twice, the second
// number or string replaces the first one, the second message is merged into the first one, and Bytes are
// appended. Unknown fields are kept unchanged in UnknownFields and written after the others.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "wire/reader.h"
#include "wire/writer.h"

namespace wire {

// Returns the bytes of a message. Throws an Error if an enumeration has an invalid value.
template <class M>
std::string Write(const M& message) {
  std::string bytes;
  Writer(bytes).Fields(message);
  return bytes;
}

// Reads the bytes into `message` and returns it. Throws an Error if the bytes are cut short or malformed.
template <class M>
M Read(std::string_view bytes, M message = {}) {
  Reader(bytes).Fields(message);
  return message;
}

// WriteLength overwrites the first four bytes of a file with the length of the message that follows.
// StripLength returns the message without these bytes.
void WriteLength(std::string& file);
std::string_view StripLength(std::string_view file);

// Encodes a message for a file: the length in four bytes, most significant first, then the message.
template <class M>
std::string WriteWithLength(const M& message) {
  std::string bytes(4, '\0');
  Writer(bytes).Fields(message);
  WriteLength(bytes);
  return bytes;
}

// Returns the message from a file in the format of WriteWithLength, or none if the file is empty. Anything
// after the message is ignored.
template <class M>
std::optional<M> ReadWithLength(std::string_view file) {
  if (file.empty()) return {};
  return Read<M>(StripLength(file));
}

}  // namespace wire
