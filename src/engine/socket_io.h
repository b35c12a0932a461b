// Named events with JSON arguments over a lasting connection (socket.io, protocol 5, WebSocket only).
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/growing_pause.h"
#include "engine/object.h"
#include "engine/value.h"
#include "engine/web_socket.h"

namespace engine {

// Connects, answers the server's pings, and connects anew when the line was lost. Runs with the loop;
// callbacks may close and destroy it.
//   SocketIo socket("https://example.com/socket.io/");
//   socket.On("do-inform-can-join", [](const Value& arguments) { Join(int64_t(arguments[0].AsNumber())); });
//   socket.Emit("request-join-team", {106, 61});
class SocketIo : public Object {
 public:
  struct Options {
    double ConnectTimeout = 10;  // seconds until the server must have welcomed us
    // Between tries. A welcome doesn't end it: who is served, too, calls its Forget. The next connection to
    // that server goes on with it.
    std::shared_ptr<GrowingPause> Pause = std::make_shared<GrowingPause>();
  };

  // Begins to connect in the next frame, so that handlers can be set first, or when the pause is over.
  explicit SocketIo(std::string url) : SocketIo(std::move(url), Options()) {}
  SocketIo(std::string url, Options options);
  // Ends the connection without a word to anybody here.
  ~SocketIo() override;

  // Takes the events of that name; `arguments` is a list, and reads null where there is none. Two names are
  // this side's own: "connect" (the server welcomed us) and "disconnect" (that is over).
  void On(std::string event, std::function<void(const Value& arguments)> handler);
  // Each failed try to connect, and each line that was lost; in that case it comes before "disconnect".
  std::function<void(SocketError error, const std::string& why)> OnError = [](auto, auto&) {};

  // Sends an event; nothing while not connected.
  void Emit(std::string_view event, const std::vector<Value>& arguments = {});
  bool IsOpen() const { return _stage == Stage::Open; }
  // It ended for good: by Close, or because the server wants us to stay away.
  bool IsClosed() const { return _stage == Stage::Closed; }
  // Ends the connection for good, with "disconnect" if it was open.
  void Close();

  const std::string Url;

 private:
  enum class Stage { Waiting, Connecting, Open, Closed };

  // What these call may close or destroy this object; they end with it, or look whether it is still there.
  void OnFrame();
  void Connect();
  void HearBytes();
  void TakePacket(std::string_view packet);
  void TakeHandshake(std::string_view text);
  void TakeMessage(std::string_view message);
  void TakeWelcome();
  void TakeEvent(std::string_view text);
  void Lose(SocketError error, const std::string& why);
  void Leave(Stage next);
  void Call(std::string_view event, const Value& arguments);

  const Options _options;
  std::map<std::string, std::function<void(const Value&)>, std::less<>> _handlers;
  Stage _stage = Stage::Waiting;
  uint64_t _connection = 0;
  double _patience = 0;             // seconds for which an open line may be silent
  double _due = 0;                  // by when the server must have spoken
  std::vector<std::string> _early;  // events that came before the welcome
};

}  // namespace engine
