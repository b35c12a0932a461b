#include "engine/socket_io.h"

#include <algorithm>

#include "engine/clock.h"
#include "engine/guard.h"
#include "engine/log.h"
#include "engine/loop.h"

namespace engine {
namespace {

double Now() { return Clock::Current().SinceStart(); }

// A span that the server names in milliseconds, in seconds; nobody is waited for longer than five minutes.
double Span(const Value& milliseconds, double fallback) {
  return std::clamp(milliseconds.AsNumber(fallback) / 1000, 1.0, 300.0);
}

}  // namespace

SocketIo::SocketIo(std::string url, Options options) : Url(std::move(url)), _options(options) {
  Loop::Instance()->BeforeFrame.Subscribe(*this, [this] { OnFrame(); });
}

SocketIo::~SocketIo() { WebSockets::Current().Close(_connection); }

void SocketIo::On(std::string event, std::function<void(const Value&)> handler) {
  _handlers.insert_or_assign(std::move(event), std::move(handler));
}

void SocketIo::Emit(std::string_view event, const std::vector<Value>& arguments) {
  if (!IsOpen()) return;
  Value list = Value::List();
  list.Push(std::string(event));
  for (const Value& argument : arguments) list.Push(argument);
  WebSockets::Current().Send(_connection, "42" + list.Text());
}

void SocketIo::Close() { Leave(Stage::Closed); }

void SocketIo::OnFrame() {
  if (_stage == Stage::Waiting && _options.Pause->IsOver()) return Connect();
  if (_stage == Stage::Waiting || _stage == Stage::Closed || Now() < _due) return;
  Lose(IsOpen() ? SocketError::ConnectionLost : SocketError::ConnectionTimedOut, "the server is silent");
}

void SocketIo::Connect() {
  _stage = Stage::Connecting;
  _due = Now() + _options.ConnectTimeout;
  _early.clear();
  _connection = WebSockets::Current().Open({
      .Url = Url + "?EIO=4&transport=websocket",
      .ConnectTimeout = _options.ConnectTimeout,
      .OnBytes = [this] { HearBytes(); },
      .OnText = [this](std::string_view packet) { TakePacket(packet); },
      .OnEnd = [this](SocketError error, const std::string& why) { Lose(error, why); },
  });
}

// Also a long text on a slow line tells that the server is there.
void SocketIo::HearBytes() {
  if (IsOpen()) _due = Now() + _patience;
}

// The outer layer: it opens and ends the connection, asks whether we are there, and carries messages.
void SocketIo::TakePacket(std::string_view packet) {
  if (packet.empty()) return;
  const std::string_view content = packet.substr(1);
  switch (packet[0]) {
    case '0':
      return TakeHandshake(content);
    case '1':
      return Lose(SocketError::Closed, "the server ends the connection");
    case '2':
      return WebSockets::Current().Send(_connection, "3" + std::string(content));
    case '4':
      return TakeMessage(content);
  }
}

// The server asks in such intervals, and nothing else tells that a line has broken.
void SocketIo::TakeHandshake(std::string_view text) {
  Value handshake;
  try {
    handshake = Value::Parse(text);
  } catch (const ValueError&) {
    return Lose(SocketError::BrokenRules, "a handshake that can't be read");
  }
  _patience = Span(handshake["pingInterval"], 25000) + Span(handshake["pingTimeout"], 20000);
  WebSockets::Current().Send(_connection, "40");
}

// The inner layer: welcome, farewell, events, a refusal. Answers to events (3) and bytes (5, 6) have no use
// here.
void SocketIo::TakeMessage(std::string_view message) {
  if (message.empty()) return;
  const std::string_view content = message.substr(1);
  switch (message[0]) {
    case '0':
      return TakeWelcome();
    case '1':
      return Leave(Stage::Closed);  // it wants us to stay away: the player may be connected elsewhere
    case '2':
      // An answer to it would be lost before the welcome.
      return IsOpen() ? TakeEvent(content) : void(_early.emplace_back(content));
    case '4':
      return Lose(SocketError::ConnectionFailed, "the server refuses: " + std::string(content));
  }
}

void SocketIo::TakeWelcome() {
  if (IsOpen()) return;
  _stage = Stage::Open;
  _due = Now() + _patience;
  const Ref<SocketIo> self(*this);
  const auto early = std::exchange(_early, {});
  Call("connect", Value::List());
  for (const std::string& event : early)
    if (self && IsOpen()) TakeEvent(event);
}

void SocketIo::TakeEvent(std::string_view text) {
  text.remove_prefix(std::min(text.find('['), text.size()));  // behind the number by which it may be answered
  Value arguments = Value::List();
  std::string event;
  try {
    const Value list = Value::Parse(text);
    event = list[0].AsString();
    for (size_t i = 1; i < list.Size(); ++i) arguments.Push(list[i]);
  } catch (const ValueError&) {
  }
  if (event.empty() || event == "connect" || event == "disconnect")
    return Log(LogLevel::Warning, "SocketIo", "an event that can't be read is left out");
  Call(event, arguments);
}

void SocketIo::Call(std::string_view event, const Value& arguments) {
  const auto found = _handlers.find(event);
  if (found == _handlers.end()) return;
  const auto handler = found->second;  // a copy: it may destroy this object
  Guarded(event, [&] { handler(arguments); });
}

void SocketIo::Lose(SocketError error, const std::string& why) {
  const Ref<SocketIo> self(*this);
  const auto tell = OnError;
  Guarded("SocketIo", [&] { tell(error, why); });
  if (self && _stage != Stage::Closed) Leave(Stage::Waiting);
}

void SocketIo::Leave(Stage next) {
  const bool wasOpen = IsOpen();
  WebSockets::Current().Close(_connection);
  _stage = next;
  if (next == Stage::Waiting) _options.Pause->Begin();
  if (wasOpen) Call("disconnect", Value::List());
}

}  // namespace engine
