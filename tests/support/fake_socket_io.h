// Server for an engine::SocketIo, driven by the test.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/web_socket.h"

namespace support {

// Example:
//   FakeSocketIo server;
//   …                                            // the game connects
//   server.AcceptConnection();
//   server.Emit("do-Authenticate-Result", "true,{\"id\":7}");
//   EXPECT_EQ(server.ReceivedEvents().back(), R"(["request-suggest-team",61])");
class FakeSocketIo : public engine::FakeWebSockets {
 public:
  // Accepts the game's connection and completes the handshake. Accept alone leaves the handshake out.
  void AcceptConnection() {
    Accept();
    SendToGame(R"(0{"sid":"a","upgrades":[],"pingInterval":10000,"pingTimeout":5000})");
    SendToGame(R"(40{"sid":"b"})");
  }
  // Without pings, the game closes the connection after 15 seconds.
  void Ping() { SendToGame("2"); }
  // Sends an event to the game. `arguments`: JSON values, separated by commas.
  void Emit(std::string_view event, std::string_view arguments = {}) {
    SendToGame("42[\"" + std::string(event) + "\"" + (arguments.empty() ? "" : ",") + std::string(arguments) +
               "]");
  }
  // Returns the events that the game has sent over its latest connection, as JSON: [name, arguments …].
  std::vector<std::string> ReceivedEvents() {
    std::vector<std::string> events;
    for (const std::string& text : Newest().Sent)
      if (text.starts_with("42")) events.push_back(text.substr(2));
    return events;
  }
};

}  // namespace support
