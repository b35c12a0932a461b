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

// Puts a server's messages together from the bytes that arrive. Their texts are JSON, in which other people
// may have written whole books: strings that are too long become empty ones, so that all else can be read.
class FrameReader {
 public:
  static constexpr size_t LongestString = 8 * 1024, LongestMessage = 4 * 1024 * 1024;

  void Append(std::string_view bytes);
  // The next whole message, or none yet. Throws when what arrived is no such frame, or too long.
  std::optional<SocketMessage> Next();

 private:
  struct Frame {
    FrameKind Kind;
    bool IsLast;
    uint64_t Left;  // bytes of its content that are to come
  };
  bool ReadHeader();
  void TakeContent(std::string_view bytes);
  void TakeText(std::string_view bytes);
  // A number of so many bytes there, the highest byte first.
  uint64_t Number(size_t at, size_t size) const;

  std::string _bytes;
  size_t _read = 0;  // so many of them are done with
  std::optional<Frame> _frame;
  std::string _control;  // the content of a frame that came between those of a message
  std::optional<SocketMessage> _unfinished;

  // Where its text has come to.
  size_t _string = 0;  // the beginning of the string, behind its quotation mark; 0 outside of any
  bool _escaped = false, _leftOut = false;
};

}  // namespace engine
