// The frames in which WebSocket carries messages (RFC 6455).
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

enum class FrameKind : uint8_t { Continuation = 0, Text = 1, Binary = 2, Close = 8, Ping = 9, Pong = 10 };

// Encodes a frame that a client sends to a server. `mask`: random number with which the content is XORed.
std::string ToFrame(FrameKind kind, std::string_view content, uint32_t mask);

struct SocketMessage {
  FrameKind Kind;
  std::string Content;
};

// Assembles a server's messages from the bytes that arrive. Text messages contain JSON, possibly with
// extremely long strings from other players. Strings that are too long are replaced by empty ones, so that
// the rest can still be read.
class FrameReader {
 public:
  static constexpr size_t MaxStringLength = 8 * 1024, MaxMessageLength = 4 * 1024 * 1024;

  void Append(std::string_view bytes);
  // Returns the next complete message, or nothing if it hasn't arrived yet. Throws if the data is invalid or
  // too long.
  std::optional<SocketMessage> Next();

 private:
  struct Frame {
    FrameKind Kind;
    bool IsLast;
    uint64_t BytesLeft;  // bytes of the content that haven't arrived yet
  };
  bool ReadHeader();
  void ReadContent(std::string_view bytes);
  void ReadText(std::string_view bytes);
  // Reads a `size`-byte integer, most significant byte first.
  uint64_t ReadBigEndian(size_t at, size_t size) const;

  std::string _bytes;
  size_t _read = 0;  // number of bytes already processed
  std::optional<Frame> _frame;
  std::string _control;  // content of a control frame, which may arrive in the middle of a message
  std::optional<SocketMessage> _message;

  // State of ReadText, which reads a JSON message piece by piece.
  size_t _stringStart = 0;  // start of the current string, after its quotation mark; 0 outside strings
  bool _escaped = false, _isSkipping = false;
};

}  // namespace engine
