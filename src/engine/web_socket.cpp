#include "engine/web_socket.h"

#include <algorithm>
#include <utility>

#include "engine/guard.h"
#include "engine/make_enum_names.h"

namespace engine {
namespace {
WebSockets* current = nullptr;
}

ValueNames EnumNames(SocketError) { return Names<SocketError, 5>(); }

WebSockets::WebSockets() : _previous(std::exchange(current, this)) {}
WebSockets::~WebSockets() { current = _previous; }

WebSockets& WebSockets::Current() {
  if (!current) (new HandWebSockets)->Offline = true;  // lives as long as the program
  return *current;
}

uint64_t HandWebSockets::Open(SocketRequest request) {
  _connections.push_back({++_last, std::move(request)});
  return _last;
}

void HandWebSockets::Send(uint64_t number, std::string_view text) {
  for (Connection& connection : _connections)
    if (connection.Number == number && connection.Open) connection.Sent.emplace_back(text);
}

void HandWebSockets::Close(uint64_t number) {
  std::erase_if(_connections, [&](const Connection& connection) { return connection.Number == number; });
}

void HandWebSockets::Accept() {
  _connections.back().Open = true;
  Guarded("WebSocket", _connections.back().Request.OnOpen);
}

void HandWebSockets::SayPiece() { Guarded("WebSocket", _connections.back().Request.OnBytes); }

void HandWebSockets::Say(std::string_view text) {
  SayPiece();
  const auto take = _connections.back().Request.OnText;  // a copy: the handler may close the connection
  Guarded("WebSocket", [&] { take(text); });
}

void HandWebSockets::End(SocketError error, const std::string& why) {
  const auto take = std::move(_connections.back().Request.OnEnd);
  _connections.pop_back();
  Guarded("WebSocket", [&] { take(error, why); });
}

void HandWebSockets::Poll() {
  if (!Offline) return;
  for (size_t left = _connections.size(); left > 0 && !_connections.empty(); --left)
    End(SocketError::ConnectionFailed, "there is no network");
}

}  // namespace engine
