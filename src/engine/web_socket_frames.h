// The frames in which WebSocket carries messages (RFC 6455).
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

enum class FrameKind : uint8_t { Continuation = 0, Text = 1, Binary = 2, Close = 8, Ping = 9, Pong = 10 };

// One frame as a client sends it: mixed with a number that differs each time.
std::string ToFrame(FrameKind kind, std::string_view content, uint32_t mask);

struct SocketMessage {
  FrameKind Kind;
  std::string Content;
};

// Puts a server's messages together from the bytes that arrive.
class FrameReader {
 public:
  static constexpr size_t LongestMessage = 4 * 1024 * 1024;

  void Append(std::string_view bytes);
  // The next whole message, or none yet. Throws when what arrived is no such frame, or too long.
  std::optional<SocketMessage> Next();

 private:
  // A number of so many bytes there, the highest byte first.
  uint64_t Number(size_t at, size_t size) const;

  std::string _bytes;
  size_t _read = 0;  // so many of them are done with
  std::optional<SocketMessage> _unfinished;
};

}  // namespace engine
