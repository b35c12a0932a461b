// The server's side of a WebSocket, for tests.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/base64.h"
#include "engine/sha1.h"
#include "support/http_server.h"

namespace support {

// A WebSocket connection, as seen by the server. Has to be created in the handler of an HttpServer, and ends
// when the handler returns.
//   HttpServer server([](const HttpServer::Request& request) {
//     ServerWebSocket talk(request);
//     while (const auto text = talk.Receive()) talk.Send("you said " + *text);
//   });
class ServerWebSocket {
 public:
  // Responds to the client's handshake.
  explicit ServerWebSocket(const HttpServer::Request& request) : _request(request) {
    const std::string key = request.Headers.at("sec-websocket-key") + "258EAFA5-E914-47DA-95CA-C5AB0DC85B11";
    request.Send("HTTP/1.1 101 -\r\nUpgrade: websocket\r\nConnection: Upgrade\r\nSec-WebSocket-Accept: " +
                 engine::ToBase64(engine::Sha1(key)) + "\r\n\r\n");
  }

  void Send(std::string_view text) { SendFrame(0x81, text); }
  // Sends a frame. `first`: its first byte, which contains the type of the frame, such as 0x81 for text.
  void SendFrame(int first, std::string_view content) {
    std::string frame(1, char(first));
    const int lengthBytes = content.size() < 126 ? 0 : content.size() < 65536 ? 2 : 8;
    frame += char(lengthBytes == 0 ? content.size() : lengthBytes == 2 ? 126 : 127);
    for (int i = lengthBytes - 1; i >= 0; --i) frame += char(content.size() >> (8 * i));
    _request.Send(frame.append(content));
  }

  // Returns the content of the client's next frame, whatever its type, or none if the client has
  // disconnected.
  std::optional<std::string> Receive() {
    if (!ReadAtLeast(2)) return {};
    size_t size = _bytes[1] & 127, head = 2;
    if (size >= 126) head = size == 126 ? 4 : 10;
    if (!ReadAtLeast(head + 4)) return {};
    if (head > 2) size = 0;
    for (size_t i = 2; i < head; ++i) size = size << 8 | uint8_t(_bytes[i]);
    if (!ReadAtLeast(head + 4 + size)) return {};
    std::string content = _bytes.substr(head + 4, size);
    for (size_t i = 0; i < size; ++i) content[i] ^= _bytes[head + i % 4];
    _bytes.erase(0, head + 4 + size);
    return content;
  }

 private:
  bool ReadAtLeast(size_t size) {
    while (_bytes.size() < size) {
      const std::string more = _request.Receive();
      if (more.empty()) return false;
      _bytes += more;
    }
    return true;
  }

  const HttpServer::Request& _request;
  std::string _bytes;
};

}  // namespace support
