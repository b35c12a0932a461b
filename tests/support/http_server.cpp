#include "support/http_server.h"

#include <arpa/inet.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <stdexcept>

namespace support {

HttpServer::HttpServer(std::function<void(const Request&)> handler, const char* address, int port)
    : _handler(std::move(handler)),
      _address(address),
      _socket(::socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0)) {
  sockaddr_in own{};
  own.sin_family = AF_INET;
  own.sin_addr.s_addr = inet_addr(address);
  own.sin_port = htons(uint16_t(port));
  socklen_t size = sizeof own;
  auto* socketAddress = reinterpret_cast<sockaddr*>(&own);
  if (::bind(_socket, socketAddress, size) != 0 || ::listen(_socket, 16) != 0 ||
      ::getsockname(_socket, socketAddress, &size) != 0)
    throw std::runtime_error("no server on this machine");
  _port = ntohs(own.sin_port);
  _acceptThread = std::thread([this] { Accept(); });
}

HttpServer::~HttpServer() {
  _isStopping = true;
  _acceptThread.join();
  for (std::thread& thread : _requestThreads) thread.join();
  ::close(_socket);
}

std::string HttpServer::Url(std::string_view path) const {
  return "http://" + _address + ":" + std::to_string(_port).append(path);
}

void HttpServer::Accept() {
  while (!_isStopping) {
    pollfd waiting{_socket, POLLIN, 0};
    if (::poll(&waiting, 1, 10) <= 0) continue;
    const int connection = ::accept(_socket, nullptr, nullptr);
    if (connection >= 0) _requestThreads.emplace_back([this, connection] { Serve(connection); });
  }
}

void HttpServer::Serve(int connection) {
  std::string text;
  const auto readMore = [&] {
    char buffer[65536];
    pollfd waiting{connection, POLLIN, 0};
    while (!_isStopping && ::poll(&waiting, 1, 10) == 0) continue;
    const ssize_t count = _isStopping ? 0 : ::recv(connection, buffer, sizeof buffer, 0);
    if (count > 0) text.append(buffer, size_t(count));
    return count > 0;
  };
  size_t head;
  while ((head = text.find("\r\n\r\n")) == text.npos) {
    const bool isHere = readMore(), isEncrypted = text.starts_with('\x16');
    if (isHere && !isEncrypted) continue;
    if (isEncrypted) _handler({.Line = text});
    ::close(connection);
    return;
  }

  Request request;
  size_t at = text.find("\r\n");
  request.Line = text.substr(0, at);
  while (at < head) {
    const size_t begin = at + 2;
    at = text.find("\r\n", begin);
    std::string line = text.substr(begin, at - begin);
    const size_t colon = std::min(line.find(':'), line.size());
    std::transform(line.begin(), line.begin() + long(colon), line.begin(), ::tolower);
    request.Headers[line.substr(0, colon)] = line.substr(std::min(colon + 2, line.size()));
  }
  const size_t size = std::stoul("0" + request.Headers["content-length"]);
  while (text.size() < head + 4 + size && readMore()) continue;
  request.Body = text.substr(head + 4);
  request.Send = [&](std::string_view bytes) {
    while (!bytes.empty()) {
      const ssize_t sent = ::send(connection, bytes.data(), bytes.size(), MSG_NOSIGNAL);
      if (sent <= 0) return false;
      bytes.remove_prefix(size_t(sent));
    }
    return true;
  };
  request.Receive = [&] {
    text.clear();
    readMore();
    return text;
  };
  request.Sleep = [&](double seconds) {
    for (; seconds > 0 && !_isStopping; seconds -= 0.01)
      std::this_thread::sleep_for(std::chrono::milliseconds(10));
  };
  _handler(request);
  ::shutdown(connection, SHUT_WR);
  ::close(connection);
}

void HttpServer::Request::Respond(int status, std::string_view body, std::string_view moreHeaders) const {
  std::string head = "HTTP/1.1 " + std::to_string(status) + " -\r\nConnection: close\r\nContent-Length: ";
  head += std::to_string(body.size()) + "\r\n";
  Send(head.append(moreHeaders).append("\r\n").append(body));
}

}  // namespace support
