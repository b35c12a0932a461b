// WebSocket connections, over which the game and a server can send each other messages at any time.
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

// Reason why a connection has failed or ended.
enum class SocketError : unsigned char {
  ConnectionFailed,    // not established: no network, an invalid certificate, or rejected by the server
  ConnectionTimedOut,  // not established: the server doesn't respond
  ConnectionLost,      // the connection broke
  Closed,              // the server has closed it
  BrokenRules          // the server has sent invalid data
};
ValueNames EnumNames(SocketError);

struct SocketRequest {
  std::string Url;             // https://… or http://…, as for any request
  double ConnectTimeout = 10;  // seconds until the handshake must be complete
  std::function<void()> OnOpen = [] {};
  // Called when any data has arrived, even if it is only part of a message.
  std::function<void()> OnDataReceived = [] {};
  std::function<void(std::string_view text)> OnText = [](auto) {};
  // Called once when the connection has ended or couldn't be established, but not after Close.
  std::function<void(SocketError error, const std::string& reason)> OnEnd = [](auto, auto&) {};
};

// Opens WebSocket connections. Callbacks run on the main thread and only inside Poll; they may open, use and
// close connections. This class doesn't notice when a connection is silently interrupted: callers must check
// that the server responds in time.
class WebSockets {
 public:
  // Returns the object that opens the game's connections. Until the application creates a CurlWebSockets, all
  // connections fail.
  static WebSockets& Current();

  virtual ~WebSockets();
  WebSockets(const WebSockets&) = delete;
  WebSockets& operator=(const WebSockets&) = delete;

  // Starts to connect, and returns the number of the connection.
  virtual uint64_t Open(SocketRequest request) = 0;
  // Sends a text message. Does nothing unless the connection is open.
  virtual void Send(uint64_t number, std::string_view text) = 0;
  // Closes a connection at once. Its callbacks aren't called any more.
  virtual void Close(uint64_t number) = 0;
  // Calls the callbacks for everything that has arrived. The application calls this once per frame.
  virtual void Poll() = 0;

 protected:
  WebSockets();

 private:
  WebSockets* _previous;
};

// Opens real connections. `http` establishes them, so both `http.Poll()` and this object's `Poll()` must be
// called once per frame. While this object exists, WebSockets::Current() returns it.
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

// Connections to a simulated server, which a test or a subclass controls. While this object exists,
// WebSockets::Current() returns it.
class FakeWebSockets : public WebSockets {
 public:
  struct Connection {
    uint64_t Number;
    SocketRequest Request;
    bool Open = false;
    std::vector<std::string> Sent{};  // messages sent by the game
  };
  // All connections that are open or being opened, oldest first.
  const std::vector<Connection>& Connections() const { return _connections; }
  // Returns the newest connection. Throws if there is none, and so do Accept, SendPartToGame, SendToGame and
  // End. They affect the newest connection, and call its callbacks before they return.
  Connection& Newest();
  void Accept();
  void SendPartToGame();  // a part of a long message
  void SendToGame(std::string_view text);
  void End(SocketError error, const std::string& reason = {});
  // While set, connections fail in the next Poll.
  bool IsOffline = false;

  uint64_t Open(SocketRequest request) override;
  void Send(uint64_t number, std::string_view text) override;
  void Close(uint64_t number) override;
  void Poll() override;

 private:
  std::vector<Connection> _connections;
  uint64_t _last = 0;
};

}  // namespace engine
