#include "engine/web_socket.h"

#include <gtest/gtest.h>

#include <thread>

#include "engine/http.h"
#include "engine/web_socket_frames.h"
#include "support/hex.h"
#include "support/server_web_socket.h"

namespace engine {
namespace {

using support::FromHex;
using support::HttpServer;
using support::ServerWebSocket;
using support::ToHex;

// First bytes of frames from the server, which contain the type.
constexpr int CloseFrame = 0x88, PingFrame = 0x89, InvalidFrame = 0xFF;

// The examples are from RFC 6455.
TEST(SocketFrames, AreEncodedLikeInTheStandard) {
  EXPECT_EQ(ToBase64(Sha1("dGhlIHNhbXBsZSBub25jZQ==258EAFA5-E914-47DA-95CA-C5AB0DC85B11")),
            "s3pPLMBiTxaQ9kYGzzhZRbK+xOo=");
  EXPECT_EQ(ToHex(ToFrame(FrameKind::Text, "Hello", 0x37FA213D)), "81 85 37 FA 21 3D 7F 9F 4D 51 58");
  const std::string longFrame = ToFrame(FrameKind::Text, std::string(0x12C, 'a'), 0);
  EXPECT_EQ(ToHex(longFrame.substr(0, 4)), "81 FE 01 2C") << "the last two bytes are the length";
}

TEST(SocketFrames, CanArriveInPieces) {
  const std::string longText(0x12C, 'b');
  const std::string stream = FromHex("01 03") + "Hel" +  // the first frame of a message
                             FromHex("89 01") + "p" +    // a ping in between
                             FromHex("00 01") + "l" +    // the next frame of the message
                             FromHex("80 01") + "o" +    // its last frame
                             FromHex("81 7E 01 2C") + longText;
  FrameReader reader;
  std::vector<std::pair<FrameKind, std::string>> messages;
  for (const char byte : stream) {
    reader.Append({&byte, 1});
    while (const auto message = reader.Next()) messages.emplace_back(message->Kind, message->Content);
  }
  EXPECT_EQ(messages, (std::vector<std::pair<FrameKind, std::string>>{
                          {FrameKind::Ping, "p"}, {FrameKind::Text, "Hello"}, {FrameKind::Text, longText}}));
}

TEST(SocketFrames, MustFollowTheRules) {
  const struct {
    const char *Mistake, *Frames;
  } cases[] = {
      {"only clients may mask frames", "81 81 01 01 01 01 61"},
      {"reserved bit", "C1 01 61"},
      {"unknown kind", "83 01 61"},
      {"continues no message", "80 01 61"},
      {"ping in several frames", "09 01 61"},
      {"long ping", "89 7E 01 2C"},
      {"new message within another", "01 01 61 81 01 61"},
      {"message too long", "81 7F 01 01 01 01 01 01 01 01"},
      {"negative length", "81 7F FF FF FF FF FF FF FF FF"},
  };
  for (const auto& [mistake, frames] : cases) {
    FrameReader reader;
    reader.Append(FromHex(frames));
    EXPECT_THROW(while (reader.Next()) continue, std::runtime_error) << mistake;
  }
}

// If a player pastes a whole book into the team chat, the other players must still be able to read all other
// messages.
TEST(SocketFrames, DropStringsThatAreTooLong) {
  const std::string book = R"(a\"b\\)" + std::string(FrameReader::MaxMessageLength, 'x') + R"(\\)";
  const std::string text = R"(42["hi \" ",{"msg":")" + book + R"("},"","\\",")" + book + R"(","you"])";
  std::string frame = "\x81\x7F";
  for (int bits = 56; bits >= 0; bits -= 8) frame += char(uint64_t(text.size()) >> bits);
  FrameReader reader;
  constexpr size_t pieceSize = 50000;
  for (size_t at = 0; at < text.size(); at += pieceSize) {
    reader.Append(frame + text.substr(at, pieceSize));
    frame.clear();
    if (const auto message = reader.Next())
      EXPECT_EQ(message->Content, R"(42["hi \" ",{"msg":""},"","\\","","you"])");
    else
      EXPECT_LT(at + pieceSize, text.size()) << "the last piece must complete the message";
  }
}

// Connects to a server and records what happens: "open", the messages, and how the connection ended.
struct TestConnection {
  CurlHttp Http;
  CurlWebSockets Sockets{Http};
  std::vector<std::string> Events;
  uint64_t Number = 0;

  explicit TestConnection(std::string url, double timeout = 10) {
    Number = Sockets.Open(
        {.Url = std::move(url),
         .ConnectTimeout = timeout,
         .OnOpen = [this] { Events.push_back("open"); },
         .OnText = [this](std::string_view text) { Events.emplace_back(text); },
         .OnEnd = [this](SocketError error,
                         const std::string&) { Events.emplace_back(EnumNames(error)[size_t(error)]); }});
  }
  // Waits until this number of events has been recorded.
  void WaitForEvents(size_t count) {
    for (int i = 0; i < 5000 && Events.size() < count; ++i) {
      Http.Poll();
      Sockets.Poll();
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    ASSERT_EQ(Events.size(), count);
  }
};

TEST(WebSockets, CarryTextsBothWays) {
  HttpServer server([&](const HttpServer::Request& request) {
    ServerWebSocket connection(request);
    connection.Send(request.Line);
    connection.SendFrame(PingFrame, "are you there");  // the game responds with the same text
    while (const auto text = connection.Receive()) connection.Send(*text);
  });
  TestConnection connection(server.Url("/a?b=c"));
  connection.Sockets.Send(connection.Number, "too early");
  connection.WaitForEvents(3);
  EXPECT_EQ(connection.Events, (std::vector<std::string>{"open", "GET /a?b=c HTTP/1.1", "are you there"}));
  const std::string big(1000000, 'x');  // more than can be sent at once
  connection.Sockets.Send(connection.Number, big);
  connection.Sockets.Send(connection.Number, "ü");
  connection.WaitForEvents(5);
  EXPECT_TRUE(connection.Events[3] == big);
  EXPECT_EQ(connection.Events[4], "ü");
  connection.Sockets.Close(connection.Number);
  connection.Sockets.Send(connection.Number, "too late");
  connection.Sockets.Poll();
  EXPECT_EQ(connection.Events.size(), 5u) << "OnEnd must not be called after Close";
}

TEST(WebSockets, ReportWhyAConnectionHasFailed) {
  HttpServer server([&](const HttpServer::Request& request) {
    if (request.Line.starts_with("GET /busy")) return request.Respond(503, "later");
    if (request.Line.starts_with("GET /silent")) return request.Sleep(5);
    if (request.Line.starts_with("GET /other")) {
      request.Send("HTTP/1.1 101 -\r\nSec-WebSocket-Accept: b3RoZXI=\r\n\r\n");
      return;
    }
    if (request.Line.starts_with("GET /endless")) {
      const std::string key =
          request.Headers.at("sec-websocket-key") + "258EAFA5-E914-47DA-95CA-C5AB0DC85B11";
      request.Send("HTTP/1.1 101 -\r\nSec-WebSocket-Accept: " + ToBase64(Sha1(key)) +
                   "\r\nMore: " + std::string(100000, 'x'));
      return;
    }
    ServerWebSocket connection(request);
    connection.Send("last words");
    if (request.Line.starts_with("GET /bye"))
      connection.SendFrame(CloseFrame, FromHex("03 E8")), connection.Receive();
    if (request.Line.starts_with("GET /rubbish"))
      connection.SendFrame(InvalidFrame, ""), connection.Receive();
  });
  const struct {
    std::string Url;
    std::vector<std::string> Events;
  } cases[] = {
      {server.Url("/busy"), {"ConnectionFailed"}},
      {server.Url("/other"), {"ConnectionFailed"}},
      {server.Url("/endless"), {"ConnectionFailed"}},
      {server.Url("/silent"), {"ConnectionTimedOut"}},
      {"http://127.0.0.1:1/", {"ConnectionFailed"}},
      {"file:///etc/hostname", {"ConnectionFailed"}},
      {"", {"ConnectionFailed"}},
      {server.Url("/cut"), {"open", "last words", "ConnectionLost"}},
      {server.Url("/bye"), {"open", "last words", "Closed"}},
      {server.Url("/rubbish"), {"open", "last words", "BrokenRules"}},
  };
  for (const auto& [url, events] : cases) {
    TestConnection connection(url, url.ends_with("silent") ? 0.1 : 10);
    connection.WaitForEvents(events.size());
    EXPECT_EQ(connection.Events, events) << url;
  }
}

}  // namespace
}  // namespace engine
