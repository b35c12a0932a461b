// HTTP client: its interface, the implementation with libcurl, and a fake for tests and simulated servers.
#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace engine {

class CurlNetwork;

// How a request ended, regardless of the status in the response.
enum class HttpResult : unsigned char {
  Finished,            // a complete response has arrived; see its status
  Error,               // no complete response; the server may not have received the request
  Aborted,             // ended by Abort
  ConnectionTimedOut,  // the server never received the request
  TimedOut             // the server may have received the request
};

struct HttpResponse {
  HttpResult Result = HttpResult::Finished;
  int Status = 0;     // 0 if there was no response
  std::string Body;   // empty if the request has OnChunk
  std::string Error;  // description for the log
  std::vector<std::pair<std::string, std::string>> Headers;
  // Whether any part of the request was sent. In this case, the server may have processed it, even if there
  // is no complete response.
  bool RequestSent = false;

  // Returns the first header with this name, ignoring case, or nothing if there is none.
  std::optional<std::string> Header(std::string_view name) const;
  // Whether a complete response has arrived and reports success (200 to 299).
  bool IsSuccess() const { return Result == HttpResult::Finished && Status / 100 == 2; }
};

struct HttpField {
  std::string Name, Value;
  std::string FileName{}, ContentType{};  // set only for files
};

struct HttpRequest {
  enum class Kind : unsigned char { Get, Post, Head };

  std::string Url;
  Kind Method = Kind::Get;
  // Additional headers, such as {"Range", "bytes=100-"}. Redirects are only followed if the request isn't a
  // POST and has no headers except Accept, Range and Authorization. Authorization is never sent to another
  // host.
  std::vector<std::pair<std::string, std::string>> Headers{};
  // Content of a POST: `Fields` as a form, or `Body` if there are no fields.
  std::string Body{};
  std::vector<HttpField> Fields{};
  std::string User{}, Password{};
  // Maximum size in bytes. A request fails if the body of its response is larger.
  size_t MaxBodySize = 64 * 1024 * 1024;
  // Maximum number of seconds for connecting, and for the whole request. If OnChunk is set, `Timeout` is the
  // maximum time without new data instead. Time in the background doesn't count. ConnectTimeout is long
  // because on some networks, the DNS lookup alone takes eight seconds.
  double ConnectTimeout = 20, Timeout = 60;
  // Called with each piece of the body as it arrives, and with the status and headers so far.
  std::function<void(const HttpResponse& soFar, std::string_view chunk)> OnChunk{};
  // Called once when the request has ended, successfully or not.
  std::function<void(const HttpResponse& response)> OnDone{};
};

// Sends HTTP requests. Callbacks run on the main thread and only inside Poll; they may send and abort
// requests. A POST is never sent twice, even if the connection breaks.
class Http {
 public:
  // Returns the HTTP client in use. Until the application creates a CurlHttp, all requests fail.
  static Http& Current();

  virtual ~Http();
  Http(const Http&) = delete;
  Http& operator=(const Http&) = delete;

  // Sends a request and returns its number, which can be passed to Abort. A request without an address fails
  // without being sent.
  virtual uint64_t Send(HttpRequest request) = 0;
  // Aborts a request that hasn't ended yet. OnChunk isn't called any more, and OnDone is called in the next
  // Poll.
  virtual void Abort(uint64_t number) = 0;
  // Calls the callbacks for everything that has arrived. The application calls this once per frame.
  virtual void Poll() = 0;
  // Whether the device has a route to the internet. That doesn't mean that a server can be reached.
  virtual bool HasNetwork() const = 0;

 protected:
  Http();

 private:
  Http* _previous;
};

// Sends requests over the real network. While this object exists, Http::Current() returns it. Requests that
// are still pending when it is destroyed are dropped without a callback.
class CurlHttp : public Http {
 public:
  // `certificates`: file with the trusted root certificates; empty to use the system's certificates.
  explicit CurlHttp(std::string certificates = {});
  ~CurlHttp() override;
  uint64_t Send(HttpRequest request) override;
  void Abort(uint64_t number) override;
  void Poll() override;
  bool HasNetwork() const override;

 private:
  friend class CurlWebSockets;
  struct Call;
  Call* Find(uint64_t number);

  const std::unique_ptr<CurlNetwork> _network;
  std::vector<std::unique_ptr<Call>> _calls;
  uint64_t _last = 0;
  double _lastPoll = 0;
};

// HTTP client that sends nothing: a test or a simulated server provides the responses. While it exists,
// Http::Current() returns it.
class FakeHttp : public Http {
 public:
  struct PendingRequest {
    uint64_t Number;
    HttpRequest Request;
  };
  // Pending requests, oldest first.
  const std::deque<PendingRequest>& Requests() const { return _requests; }
  // Completes the oldest request. Its callbacks run inside this call.
  void Respond(HttpResponse response);
  void Respond(int status, std::string body = {}) {
    Respond({HttpResult::Finished, status, std::move(body), {}, {}, true});
  }
  // While set, there is no network, and each request fails in the next Poll.
  bool IsOffline = false;

  uint64_t Send(HttpRequest request) override;
  void Abort(uint64_t number) override;
  void Poll() override;
  bool HasNetwork() const override { return !IsOffline; }

 private:
  std::deque<PendingRequest> _requests;
  std::vector<HttpRequest> _aborted;
  uint64_t _last = 0;
};

}  // namespace engine
