#include "engine/web_socket.h"

#include <gtest/gtest.h>

#include <thread>

#include "engine/http.h"
#include "engine/web_socket_frames.h"
#include "support/server_web_socket.h"

namespace engine {
namespace {

using support::HttpServer;
using support::ServerWebSocket;

TEST(SocketFrames, AreEncodedAndDecodedCorrectly) {
  EXPECT_EQ(ToBase64(Sha1("dGhlIHNhbXBsZSBub25jZQ==258EAFA5-E914-47DA-95CA-C5AB0DC85B11")),
            "s3pPLMBiTxaQ9kYGzzhZRbK+xOo=");
  EXPECT_EQ(ToFrame(FrameKind::Text, "Hello", 0x37FA213D), "\x81\x85\x37\xFA\x21\x3D\x7F\x9F\x4D\x51\x58");
  EXPECT_EQ(ToFrame(FrameKind::Text, std::string(300, 'a'), 0).substr(0, 4), "\x81\xFE\x01\x2C");

  // Decodes two messages byte by byte. The first is split into three frames, with a ping between them. The
  // second is long.
  const std::string stream =
      std::string("\x01\x03Hel\x89\x01p\x00\x01l\x80\x01o\x81\x7E\x01\x2C", 18) + std::string(300, 'b');
  FrameReader reader;
  std::string read;
  for (const char byte : stream) {
    reader.Append({&byte, 1});
    while (const auto message = reader.Next()) read += char('0' + int(message->Kind)) + message->Content;
  }
  EXPECT_EQ(read, "9p1Hello1" + std::string(300, 'b'));

  for (const std::string_view wrong :
       {"\x81\x81\1\1\1\1a",
        "\xC1\x01"
        "a",
        "\x83\x01"
        "a",
        "\x80\x01"
        "a",
        "\x09\x01"
        "a",
        "\x89\x7E\x01\x2C",
        "\x01\x01"
        "a\x81\x01"
        "a",
        "\x81\x7F\x01\x01\x01\x01\x01\x01\x01\x01", "\x81\x7F\xFF\xFF\xFF\xFF\xFF\xFF\xFF\xFF"}) {
    FrameReader strict;
    strict.Append(wrong);
    EXPECT_THROW(while (strict.Next()) continue, std::runtime_error) << testing::PrintToString(wrong);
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
  for (size_t at = 0; at < text.size(); at += 50000) {
    reader.Append(frame + text.substr(at, 50000));
    frame.clear();
    if (const auto message = reader.Next())
      EXPECT_EQ(message->Content, R"(42["hi \" ",{"msg":""},"","\\","","you"])");
    else
      EXPECT_LT(at + 50000, text.size());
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
    connection.SendFrame(0x89, "are you there");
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
    if (request.Line.starts_with("GET /bye")) connection.SendFrame(0x88, "\x03\xE8"), connection.Receive();
    if (request.Line.starts_with("GET /rubbish")) connection.SendFrame(0xFF, ""), connection.Receive();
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
