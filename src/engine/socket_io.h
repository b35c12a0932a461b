// Named events with JSON arguments over a persistent connection (socket.io, protocol 5, WebSocket only).
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/object.h"
#include "engine/retry_backoff.h"
#include "engine/value.h"
#include "engine/web_socket.h"

namespace engine {

// A client of a socket.io server. Responds to the server's pings, and reconnects when the connection is lost.
// Needs a running loop. Callbacks may close and destroy this object.
//   SocketIo socket("https://example.com/socket.io/");
//   socket.On("do-inform-can-join", [](const Value& arguments) { Join(int64_t(arguments[0].AsNumber())); });
//   socket.Emit("request-join-team", {106, 61});
class SocketIo : public Object {
 public:
  struct Options {
    double ConnectTimeout = 10;  // seconds until the handshake must be complete
    // Pause between attempts to connect. A handshake doesn't reset the pause, because the server may still
    // fail afterwards. Callers reset it once the server really works, for example after a successful login.
    // The next connection to the same server should use the same object, so that the pause continues to grow.
    std::shared_ptr<RetryBackoff> Backoff = std::make_shared<RetryBackoff>();
  };

  // Connects in the next frame, so that callers can set handlers first. If the pause after an earlier attempt
  // is still running, connects when it ends.
  explicit SocketIo(std::string url) : SocketIo(std::move(url), Options()) {}
  SocketIo(std::string url, Options options);
  // Closes the connection without calling any handler.
  ~SocketIo() override;

  // Sets the handler for events with this name. `arguments` is a list; missing elements read as null. Two
  // events come from this class itself: "connect" after the handshake, and "disconnect" when an open
  // connection has ended.
  void On(std::string event, std::function<void(const Value& arguments)> handler);
  // Called after each failed attempt to connect, and when an open connection is lost. In the latter case, the
  // event "disconnect" follows.
  std::function<void(SocketError error, const std::string& reason)> OnError = [](auto, auto&) {};

  // Sends an event. Does nothing while not connected.
  void Emit(std::string_view event, const std::vector<Value>& arguments = {});
  bool IsOpen() const { return _stage == Stage::Open; }
  // Whether the connection has ended for good: by Close, or because the server has disconnected this client.
  bool IsClosed() const { return _stage == Stage::Closed; }
  // Closes the connection for good, and raises "disconnect" if it was open.
  void Close();

  const std::string Url;

 private:
  enum class Stage { Waiting, Connecting, Open, Closed };

  // Callbacks may close or destroy this object. So these functions either return right after a callback, or
  // check whether the object still exists.
  void OnFrame();
  void Connect();
  void ExtendTimeout();
  void HandlePacket(std::string_view packet);
  void HandleHandshake(std::string_view text);
  void HandleMessage(std::string_view message);
  void HandleConnected();
  void HandleEvent(std::string_view text);
  void HandleError(SocketError error, const std::string& reason);
  void Disconnect(Stage next);
  void CallHandler(std::string_view event, const Value& arguments);

  const Options _options;
  std::map<std::string, std::function<void(const Value&)>, std::less<>> _handlers;
  Stage _stage = Stage::Waiting;
  uint64_t _connection = 0;
  double _dataTimeout = 0;                // seconds without data until an open connection counts as lost
  double _timeoutAt = 0;                  // deadline for the handshake, and then for the next data
  std::vector<std::string> _earlyEvents;  // received before the handshake was complete
};

}  // namespace engine
