// Requests over the network.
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

// How a request ended, whatever the server said.
enum class HttpEnd : unsigned char {
  Finished,            // an answer arrived whole; its status tells the rest
  Error,               // no whole answer, and the server need not have got the request
  Aborted,             // by Abort
  ConnectionTimedOut,  // the server never got the request
  TimedOut             // the server may have got the request
};

struct HttpResponse {
  HttpEnd End = HttpEnd::Finished;
  int Status = 0;     // 0 while nothing arrived
  std::string Body;   // empty when the request takes it in pieces
  std::string Error;  // what went wrong, for the log
  std::vector<std::pair<std::string, std::string>> Headers;
  // Whether any of the request went out: without a whole answer, the server may have acted on it or not.
  bool Sent = false;

  // The first header of that name, in any spelling of capitals; or none.
  std::optional<std::string> Header(std::string_view name) const;
  // An answer arrived and says that all is well (200 to 299).
  bool Good() const { return End == HttpEnd::Finished && Status / 100 == 2; }
};

struct HttpField {
  std::string Name, Value;
  std::string FileName{}, ContentType{};  // set for the content of a file
};

struct HttpRequest {
  enum class Kind : unsigned char { Get, Post, Head };

  std::string Url;
  Kind Method = Kind::Get;
  // For example {"Range", "bytes=100-"}. The server may lead the request on to another host only when nothing
  // is posted and no header stands here but Accept, Range, and Authorization, which that host isn't told.
  std::vector<std::pair<std::string, std::string>> Headers{};
  // What is posted: these bytes, or a form when there are fields.
  std::string Body{};
  std::vector<HttpField> Fields{};
  std::string User{}, Password{};
  // The most bytes that the body of an answer may have; a longer one is an error.
  size_t Largest = 64 * 1024 * 1024;
  // Seconds until the server must have accepted the connection, and until the answer must be there. With
  // OnPiece, the second one is the longest silence. Time in which the game is away doesn't count. In some
  // networks the look-up of a name alone takes eight seconds.
  double ConnectTimeout = 20, Timeout = 60;
  // Takes the body as it arrives, with the status and headers that came before it.
  std::function<void(const HttpResponse& soFar, std::string_view piece)> OnPiece{};
  // Called once, however it ends.
  std::function<void(const HttpResponse& response)> OnDone{};
};

// Sends requests and calls back on the main thread, only ever inside Poll. A callback may send and abort.
// What is posted goes out once, however its line breaks.
class Http {
 public:
  // The network that everything uses. Until the application opens one with CurlHttp, all requests fail.
  static Http& Current();

  virtual ~Http();
  Http(const Http&) = delete;
  Http& operator=(const Http&) = delete;

  // Sends a request and returns the number by which it can be aborted. A request without an address fails
  // without being sent.
  virtual uint64_t Send(HttpRequest request) = 0;
  // Ends a request. No further piece arrives; OnDone follows in the next Poll.
  virtual void Abort(uint64_t number) = 0;
  // Delivers what has arrived. The application calls it once a frame.
  virtual void Poll() = 0;
  // Whether any way leads out of the device. It doesn't tell whether a server can be reached.
  virtual bool HasNetwork() const = 0;

 protected:
  Http();

 private:
  Http* _previous;
};

// The real network; the current one as long as the object lives. What runs when it ends is dropped without a
// call.
class CurlHttp : public Http {
 public:
  // Trusts the certificates in that file; without one, those of the system.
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

// A network that a test answers by hand; the current one as long as the object lives.
class HandHttp : public Http {
 public:
  struct Waiting {
    uint64_t Number;
    HttpRequest Request;
  };
  // The requests that wait for an answer, oldest first.
  const std::deque<Waiting>& Requests() const { return _requests; }
  // Answers the oldest request at once: its callbacks run inside this call.
  void Answer(HttpResponse response);
  void Answer(int status, std::string body = {}) {
    Answer({HttpEnd::Finished, status, std::move(body), {}, {}, true});
  }
  // While set, there is no network, and each request fails in the next Poll.
  bool Offline = false;

  uint64_t Send(HttpRequest request) override;
  void Abort(uint64_t number) override;
  void Poll() override;
  bool HasNetwork() const override { return !Offline; }

 private:
  std::deque<Waiting> _requests;
  std::vector<HttpRequest> _aborted;
  uint64_t _last = 0;
};

}  // namespace engine
