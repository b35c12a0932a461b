#include "engine/socket_io.h"

#include <algorithm>

#include "engine/clock.h"
#include "engine/guard.h"
#include "engine/log.h"
#include "engine/loop.h"

namespace engine {
namespace {

// Packets of the outer protocol layer begin with one of these characters. A packet of type Message contains a
// message of the inner layer, which begins with a character of its own.
enum class PacketType : char { Handshake = '0', Close = '1', Ping = '2', Pong = '3', Message = '4' };
enum class MessageType : char { Connect = '0', Disconnect = '1', Event = '2', ConnectError = '4' };

std::string ToMessage(MessageType type, std::string_view content) {
  return std::string{char(PacketType::Message), char(type)}.append(content);
}

double Now() { return Clock::Current().SecondsSinceStart(); }

// Converts a time in milliseconds, as the server sends it, to seconds. The result is at least one second and
// at most five minutes. `fallback`: milliseconds to use if the server has sent no number.
double ToSeconds(const Value& milliseconds, double fallback) {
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
  WebSockets::Current().Send(_connection, ToMessage(MessageType::Event, list.Text()));
}

void SocketIo::Close() { Disconnect(Stage::Closed); }

void SocketIo::OnFrame() {
  if (_stage == Stage::Waiting && _options.Backoff->IsOver()) return Connect();
  if (_stage == Stage::Waiting || _stage == Stage::Closed || Now() < _timeoutAt) return;
  HandleError(IsOpen() ? SocketError::ConnectionLost : SocketError::ConnectionTimedOut,
              "the server does not respond");
}

void SocketIo::Connect() {
  _stage = Stage::Connecting;
  _timeoutAt = Now() + _options.ConnectTimeout;
  _earlyEvents.clear();
  _connection = WebSockets::Current().Open({
      .Url = Url + "?EIO=4&transport=websocket",
      .ConnectTimeout = _options.ConnectTimeout,
      .OnDataReceived = [this] { ExtendTimeout(); },
      .OnText = [this](std::string_view packet) { HandlePacket(packet); },
      .OnEnd = [this](SocketError error, const std::string& reason) { HandleError(error, reason); },
  });
}

// Restarts the timeout of an open connection. Any data shows that the server is still there, even part of a
// long message on a slow connection.
void SocketIo::ExtendTimeout() {
  if (IsOpen()) _timeoutAt = Now() + _dataTimeout;
}

// Handles a packet of the outer protocol layer, which opens and closes the connection and carries pings and
// messages.
void SocketIo::HandlePacket(std::string_view packet) {
  if (packet.empty()) return;
  const std::string_view content = packet.substr(1);
  switch (PacketType(packet[0])) {
    case PacketType::Handshake:
      return HandleHandshake(content);
    case PacketType::Close:
      return HandleError(SocketError::Closed, "the server closed the connection");
    case PacketType::Ping:
      return WebSockets::Current().Send(_connection, char(PacketType::Pong) + std::string(content));
    case PacketType::Message:
      return HandleMessage(content);
    default:
      return;
  }
}

// Reads how often the server sends pings. Missing pings may be the only sign of a broken connection.
void SocketIo::HandleHandshake(std::string_view text) {
  Value handshake;
  try {
    handshake = Value::Parse(text);
  } catch (const ValueError&) {
    return HandleError(SocketError::BrokenRules, "invalid handshake");
  }
  _dataTimeout = ToSeconds(handshake["pingInterval"], 25000) + ToSeconds(handshake["pingTimeout"], 20000);
  WebSockets::Current().Send(_connection, ToMessage(MessageType::Connect, {}));
}

// Handles a message of the inner protocol layer. Acknowledgements (3) and binary data (5, 6) aren't used
// here.
void SocketIo::HandleMessage(std::string_view message) {
  if (message.empty()) return;
  const std::string_view content = message.substr(1);
  switch (MessageType(message[0])) {
    case MessageType::Connect:
      return HandleConnected();
    case MessageType::Disconnect:
      return Disconnect(Stage::Closed);  // don't reconnect: the player may be connected on another device
    case MessageType::Event:
      // Delays events until the handshake is complete. Before that, Emit does nothing, so handlers couldn't
      // reply.
      if (IsOpen()) return HandleEvent(content);
      _earlyEvents.emplace_back(content);
      return;
    case MessageType::ConnectError:
      return HandleError(SocketError::ConnectionFailed,
                         "the server refused the connection: " + std::string(content));
  }
}

void SocketIo::HandleConnected() {
  if (IsOpen()) return;
  _stage = Stage::Open;
  _timeoutAt = Now() + _dataTimeout;
  const Ref<SocketIo> self(*this);
  const auto earlyEvents = std::exchange(_earlyEvents, {});
  CallHandler("connect", Value::List());
  for (const std::string& event : earlyEvents)
    if (self && IsOpen()) HandleEvent(event);
}

void SocketIo::HandleEvent(std::string_view text) {
  text.remove_prefix(std::min(text.find('['), text.size()));  // skips the acknowledgement id
  Value arguments = Value::List();
  std::string event;
  try {
    const Value list = Value::Parse(text);
    event = list[0].AsString();
    for (size_t i = 1; i < list.Size(); ++i) arguments.Push(list[i]);
  } catch (const ValueError&) {
  }
  if (event.empty() || event == "connect" || event == "disconnect")
    return Log(LogLevel::Warning, "SocketIo", "ignoring an invalid event");
  CallHandler(event, arguments);
}

void SocketIo::CallHandler(std::string_view event, const Value& arguments) {
  const auto found = _handlers.find(event);
  if (found == _handlers.end()) return;
  const auto handler = found->second;  // a copy, because the handler may destroy this object
  RunGuarded(event, [&] { handler(arguments); });
}

void SocketIo::HandleError(SocketError error, const std::string& reason) {
  const Ref<SocketIo> self(*this);
  const auto onError = OnError;
  RunGuarded("SocketIo", [&] { onError(error, reason); });
  if (self && _stage != Stage::Closed) Disconnect(Stage::Waiting);
}

void SocketIo::Disconnect(Stage next) {
  const bool wasOpen = IsOpen();
  WebSockets::Current().Close(_connection);
  _stage = next;
  if (next == Stage::Waiting) _options.Backoff->Begin();
  if (wasOpen) CallHandler("disconnect", Value::List());
}

}  // namespace engine
