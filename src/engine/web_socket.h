// Lasting connections over which both sides send texts whenever they like (WebSocket).
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/enum_names.h"

namespace engine {

class CurlHttp;

// Why a connection isn't there.
enum class SocketError : unsigned char {
  ConnectionFailed,    // it never came about: no network, a wrong certificate, a server that refuses
  ConnectionTimedOut,  // the same, without any answer
  ConnectionLost,      // the line broke
  Closed,              // the other side ended it
  BrokenRules          // the other side sent what can't be read
};
ValueNames EnumNames(SocketError);

struct SocketRequest {
  std::string Url;             // https://… or http://…, as for any request
  double ConnectTimeout = 10;  // seconds until the server must have accepted it
  std::function<void()> OnOpen = [] {};
  // Something has arrived, be it a piece of a text.
  std::function<void()> OnBytes = [] {};
  std::function<void(std::string_view text)> OnText = [](auto) {};
  // Called once when it has ended or never came about, unless Close ended it.
  std::function<void(SocketError error, const std::string& why)> OnEnd = [](auto, auto&) {};
};

// Opens connections and calls back on the main thread, only ever inside Poll. A callback may open, send and
// close. A line that broke quietly isn't noticed here: whoever talks must expect an answer in time.
class WebSockets {
 public:
  // Those that everything uses. Until the application opens the network, no connection comes about.
  static WebSockets& Current();

  virtual ~WebSockets();
  WebSockets(const WebSockets&) = delete;
  WebSockets& operator=(const WebSockets&) = delete;

  // Begins to connect, and returns the number of the connection.
  virtual uint64_t Open(SocketRequest request) = 0;
  // Sends a text; nothing while the connection isn't open.
  virtual void Send(uint64_t number, std::string_view text) = 0;
  // Ends a connection at once. Nothing is called for it any more.
  virtual void Close(uint64_t number) = 0;
  // Delivers what has arrived. The application calls it once a frame.
  virtual void Poll() = 0;

 protected:
  WebSockets();

 private:
  WebSockets* _previous;
};

// Real connections over that network, whose own Poll carries them too; the current ones as long as the object
// lives.
class CurlWebSockets : public WebSockets {
 public:
  explicit CurlWebSockets(CurlHttp& http);
  ~CurlWebSockets() override;
  uint64_t Open(SocketRequest request) override;
  void Send(uint64_t number, std::string_view text) override;
  void Close(uint64_t number) override;
  void Poll() override;

 private:
  class Connection;
  Connection* Find(uint64_t number);

  CurlHttp& _http;
  std::vector<std::unique_ptr<Connection>> _connections;
  uint64_t _last = 0;
};

// Connections whose other side a test plays by hand; the current ones as long as the object lives.
class HandWebSockets : public WebSockets {
 public:
  struct Connection {
    uint64_t Number;
    SocketRequest Request;
    bool Open = false;
    std::vector<std::string> Sent{};  // by the game
  };
  // Those that the game wants or has, oldest first. All that follows is for the newest one, and its callbacks
  // run inside the call.
  const std::vector<Connection>& Connections() const { return _connections; }
  void Accept();
  void SayPiece();  // of a text that takes its time
  void Say(std::string_view text);
  void End(SocketError error, const std::string& why = {});
  // While set, connections fail in the next Poll.
  bool Offline = false;

  uint64_t Open(SocketRequest request) override;
  void Send(uint64_t number, std::string_view text) override;
  void Close(uint64_t number) override;
  void Poll() override;

 private:
  std::vector<Connection> _connections;
  uint64_t _last = 0;
};

}  // namespace engine
