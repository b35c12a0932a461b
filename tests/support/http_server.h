// A small web server on this machine, for tests.
#pragma once

#include <atomic>
#include <functional>
#include <list>
#include <map>
#include <string>
#include <string_view>
#include <thread>

namespace support {

// Web server that handles each request on a thread of its own, and then closes the connection.
class HttpServer {
 public:
  struct Request {
    std::string Line;                            // "GET /path HTTP/1.1", or the start of a TLS handshake
    std::map<std::string, std::string> Headers;  // names in lower case
    std::string Body;
    // Sends exactly these bytes. Returns false if the client has disconnected.
    std::function<bool(std::string_view bytes)> Send;
    // Waits for further bytes after the request. Returns an empty string if the client has disconnected.
    std::function<std::string()> Receive;
    // Sends a complete response.
    void Respond(int status, std::string_view body, std::string_view moreHeaders = {}) const;
    // Sleeps for `seconds`, or until the server is destroyed.
    std::function<void(double seconds)> Sleep;
  };

  // Listens on a loopback address, such as 127.0.0.1 or 127.0.0.2. If `port` is 0, uses any free port.
  explicit HttpServer(std::function<void(const Request&)> handler, const char* address = "127.0.0.1",
                      int port = 0);
  ~HttpServer();

  // Returns the URL of a path on this server, such as "http://127.0.0.1:12345/path".
  std::string Url(std::string_view path = "/") const;
  int Port() const { return _port; }

 private:
  void Accept();
  void Serve(int connection);

  std::function<void(const Request&)> _handler;
  const std::string _address;
  int _socket, _port;
  std::atomic<bool> _isStopping = false;
  std::list<std::thread> _requestThreads;
  std::thread _acceptThread;
};

}  // namespace support
