#include "engine/web_socket.h"

#include <algorithm>
#include <stdexcept>
#include <utility>

#include "engine/guard.h"
#include "engine/make_enum_names.h"

namespace engine {
namespace {
WebSockets* current = nullptr;

// Calls a copy of the handler, because the handler may close or open connections.
template <class Handler, class... Args>
void Call(Handler handler, const Args&... args) {
  RunGuarded("WebSocket", [&] { handler(args...); });
}
}  // namespace

ValueNames EnumNames(SocketError) { return Names<SocketError, 5>(); }

WebSockets::WebSockets() : _previous(std::exchange(current, this)) {}
WebSockets::~WebSockets() { current = _previous; }

WebSockets& WebSockets::Current() {
  if (!current) (new FakeWebSockets)->IsOffline = true;  // lives as long as the program
  return *current;
}

uint64_t FakeWebSockets::Open(SocketRequest request) {
  _connections.push_back({++_last, std::move(request)});
  return _last;
}

void FakeWebSockets::Send(uint64_t number, std::string_view text) {
  for (Connection& connection : _connections)
    if (connection.Number == number && connection.Open) connection.Sent.emplace_back(text);
}

void FakeWebSockets::Close(uint64_t number) {
  std::erase_if(_connections, [&](const Connection& connection) { return connection.Number == number; });
}

FakeWebSockets::Connection& FakeWebSockets::Newest() {
  if (_connections.empty()) throw std::logic_error("there is no connection");
  return _connections.back();
}

void FakeWebSockets::Accept() {
  Newest().Open = true;
  Call(Newest().Request.OnOpen);
}

void FakeWebSockets::SendPartToGame() { Call(Newest().Request.OnDataReceived); }

void FakeWebSockets::SendToGame(std::string_view text) {
  SendPartToGame();
  Call(Newest().Request.OnText, text);
}

void FakeWebSockets::End(SocketError error, const std::string& reason) {
  const auto handler = std::move(Newest().Request.OnEnd);
  _connections.pop_back();
  Call(handler, error, reason);
}

void FakeWebSockets::Poll() {
  if (!IsOffline) return;
  for (size_t left = _connections.size(); left > 0 && !_connections.empty(); --left)
    End(SocketError::ConnectionFailed, "there is no network");
}

}  // namespace engine
