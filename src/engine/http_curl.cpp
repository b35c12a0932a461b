#include <netdb.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>

#include "engine/curl_transfer.h"
#include "engine/guard.h"
#include "engine/http.h"
#include "engine/log.h"

namespace engine {
namespace {

constexpr long ChunkSize = 65536;
// If the time between two polls is longer than this number of seconds, the game was in the background, and
// the time doesn't count towards timeouts.
constexpr double MinBackgroundSeconds = 1;

using Header = std::pair<std::string, std::string>;

bool HasLineBreak(const Header& header) {
  return (header.first + header.second).find_first_of(std::string_view("\r\n\0", 3)) != std::string::npos;
}

// Whether a request with this header may be redirected. "Authorization" is safe, because libcurl doesn't send
// it to other hosts.
bool IsSafeToRedirect(const Header& header) {
  return header.first == "Accept" || header.first == "Range" || header.first == "Authorization";
}

// Whether the system has a route to this address. Nothing is sent.
bool HasRouteTo(const char* address) {
  const addrinfo hints{.ai_flags = AI_NUMERICHOST | AI_NUMERICSERV, .ai_socktype = SOCK_DGRAM};
  addrinfo* entry = nullptr;
  if (::getaddrinfo(address, "443", &hints, &entry) != 0) return false;
  const int line = ::socket(entry->ai_family, SOCK_DGRAM, 0);
  const bool hasRoute = line >= 0 && ::connect(line, entry->ai_addr, entry->ai_addrlen) == 0;
  if (line >= 0) ::close(line);
  ::freeaddrinfo(entry);
  return hasRoute;
}

std::string UrlEncode(CURL* easy, const std::string& text) {
  char* encoded = curl_easy_escape(easy, text.data(), int(text.size()));
  std::string result = encoded ? encoded : "";
  curl_free(encoded);
  return result;
}

}  // namespace

// A pending request.
struct CurlHttp::Call : CurlTransfer {
  uint64_t Number;
  HttpRequest Request;
  HttpResponse Response{};
  std::string PendingChunk{};  // data received since the last call to OnChunk
  size_t BytesReceived = 0;
  double IdleSeconds = 0;
  bool Ended = false;
  curl_slist* Headers = nullptr;
  curl_mime* Form = nullptr;

  Call(uint64_t number, HttpRequest request, CurlNetwork& network)
      : CurlTransfer(network), Number(number), Request(std::move(request)) {
    SetUp();
    // After each of these failures, the next Poll calls OnDone, as for any other request.
    if (Request.Url.empty())
      Finish(HttpResult::Error, "no address is set");
    else if (std::any_of(Request.Headers.begin(), Request.Headers.end(), HasLineBreak))
      Finish(HttpResult::Error, "a header contains a line break");
    else if (!Begin())
      Finish(HttpResult::Error, "cannot send the request");
  }
  ~Call() override {
    Stop();
    curl_slist_free_all(Headers);
    curl_mime_free(Form);
  }

  void Finish(HttpResult end, std::string error) {
    if (std::exchange(Ended, true)) return;
    Response.RequestSent = WasSent();
    Stop();
    Response.Result = end;
    Response.Error = std::move(error);
  }

  bool WasSent() const {
    long size = 0;
    curl_easy_getinfo(Easy, CURLINFO_REQUEST_SIZE, &size);
    return size > 0;
  }

  void SetUp() {
    curl_easy_setopt(Easy, CURLOPT_URL, Request.Url.c_str());
    // Uses HTTP/1.1, which closes a connection if a request gets no response. Later versions would keep the
    // connection open, and all further requests on it would fail.
    curl_easy_setopt(Easy, CURLOPT_HTTP_VERSION, long(CURL_HTTP_VERSION_1_1));
    curl_easy_setopt(Easy, CURLOPT_BUFFERSIZE, ChunkSize);
    curl_easy_setopt(Easy, CURLOPT_MAXFILESIZE_LARGE, curl_off_t(Request.MaxBodySize));
    curl_easy_setopt(Easy, CURLOPT_FOLLOWLOCATION, long(CanFollowRedirects()));
    curl_easy_setopt(Easy, CURLOPT_MAXREDIRS, 5L);
    // An encrypted request is never redirected to an unencrypted address.
    const char* protocols = Request.Url.starts_with("http:") ? "http,https" : "https";
    curl_easy_setopt(Easy, CURLOPT_PROTOCOLS_STR, protocols);
    curl_easy_setopt(Easy, CURLOPT_REDIR_PROTOCOLS_STR, protocols);
    curl_easy_setopt(Easy, CURLOPT_HEADERFUNCTION, &Call::HandleHeader);
    curl_easy_setopt(Easy, CURLOPT_HEADERDATA, this);
    curl_easy_setopt(Easy, CURLOPT_WRITEFUNCTION, &Call::HandleBody);
    curl_easy_setopt(Easy, CURLOPT_WRITEDATA, this);
    SetTimeouts();
    if (Request.Method == HttpRequest::Kind::Head) curl_easy_setopt(Easy, CURLOPT_NOBODY, 1L);
    if (Request.Method == HttpRequest::Kind::Post) SetPostBody();
    if (!Request.User.empty()) {
      curl_easy_setopt(Easy, CURLOPT_USERNAME, Request.User.c_str());
      curl_easy_setopt(Easy, CURLOPT_PASSWORD, Request.Password.c_str());
    }
    for (const auto& [name, value] : Request.Headers)
      Headers = curl_slist_append(Headers, (name + ": " + value).c_str());
    // Removes the header "Expect". With it, a long POST would wait up to a second for the server's
    // permission.
    Headers = curl_slist_append(Headers, "Expect:");
    curl_easy_setopt(Easy, CURLOPT_HTTPHEADER, Headers);
  }

  // Whether redirects are followed. They aren't if the request contains data that other hosts must not see.
  bool CanFollowRedirects() const {
    return Request.Method != HttpRequest::Kind::Post &&
           std::all_of(Request.Headers.begin(), Request.Headers.end(), IsSafeToRedirect);
  }

  // Extends the timeouts by the time that the game has spent in the background. If the request has an OnChunk
  // callback and no data has arrived for too long, ends the request.
  void UpdateTimeouts(double sinceLastPoll) {
    if (sinceLastPoll > MinBackgroundSeconds) {
      Request.ConnectTimeout += sinceLastPoll;
      if (!Request.OnChunk) Request.Timeout += sinceLastPoll;
      return SetTimeouts();
    }
    if (!Request.OnChunk || !WasSent()) return;
    IdleSeconds += sinceLastPoll;
    if (IdleSeconds > Request.Timeout) Finish(HttpResult::TimedOut, "no more data arrived in time");
  }

  void SetTimeouts() {
    // At least one millisecond, because 0 would mean no limit.
    const auto toMilliseconds = [](double seconds) { return std::max(1L, long(seconds * 1000)); };
    curl_easy_setopt(Easy, CURLOPT_CONNECTTIMEOUT_MS, toMilliseconds(Request.ConnectTimeout));
    if (!Request.OnChunk) curl_easy_setopt(Easy, CURLOPT_TIMEOUT_MS, toMilliseconds(Request.Timeout));
  }

  // Sets the content of a POST. Each POST gets a new connection: if a reused one breaks, libcurl silently
  // sends the whole request again.
  void SetPostBody() {
    curl_easy_setopt(Easy, CURLOPT_FRESH_CONNECT, 1L);
    curl_easy_setopt(Easy, CURLOPT_FORBID_REUSE, 1L);
    const auto isFile = [](const HttpField& field) { return !field.FileName.empty(); };
    if (std::any_of(Request.Fields.begin(), Request.Fields.end(), isFile)) return SetForm();
    for (const HttpField& field : Request.Fields) {
      if (!Request.Body.empty()) Request.Body += '&';
      Request.Body += UrlEncode(Easy, field.Name) + '=' + UrlEncode(Easy, field.Value);
    }
    curl_easy_setopt(Easy, CURLOPT_POST, 1L);
    curl_easy_setopt(Easy, CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(Request.Body.size()));
    curl_easy_setopt(Easy, CURLOPT_POSTFIELDS, Request.Body.data());
  }

  void SetForm() {
    Form = curl_mime_init(Easy);
    for (const HttpField& field : Request.Fields) {
      curl_mimepart* part = curl_mime_addpart(Form);
      curl_mime_name(part, field.Name.c_str());
      curl_mime_data(part, field.Value.data(), field.Value.size());
      if (!field.FileName.empty()) curl_mime_filename(part, field.FileName.c_str());
      if (!field.ContentType.empty()) curl_mime_type(part, field.ContentType.c_str());
    }
    curl_easy_setopt(Easy, CURLOPT_MIMEPOST, Form);
  }

  static size_t HandleHeader(char* data, size_t, size_t size, void* self) {
    HttpResponse& response = static_cast<Call*>(self)->Response;
    std::string_view line(data, size);
    while (line.ends_with('\n') || line.ends_with('\r')) line.remove_suffix(1);
    if (line.starts_with("HTTP/")) response.Headers.clear();  // drops the headers of a redirect
    const size_t colon = line.find(':');
    if (colon == line.npos) return size;
    const size_t value = std::min(line.find_first_not_of(" \t", colon + 1), line.size());
    response.Headers.emplace_back(line.substr(0, colon), line.substr(value));
    return size;
  }

  static size_t HandleBody(char* data, size_t, size_t size, void* self) {
    Call& call = *static_cast<Call*>(self);
    call.IdleSeconds = 0;
    call.BytesReceived += size;
    if (call.BytesReceived > call.Request.MaxBodySize) return 0;  // ends the request with an error
    (call.Request.OnChunk ? call.PendingChunk : call.Response.Body).append(data, size);
    return size;
  }

  // Passes the data that has arrived since the last call to OnChunk, if the request has that callback.
  void DeliverChunk() {
    if (PendingChunk.empty()) return;
    if (!Ended) ReadStatus();
    const std::string chunk = std::exchange(PendingChunk, {});
    RunGuarded("Http", [&] { Request.OnChunk(Response, chunk); });
  }

  void ReadStatus() {
    long status = 0;
    curl_easy_getinfo(Easy, CURLINFO_RESPONSE_CODE, &status);
    Response.Status = int(status);
  }

  void HandleResult(CURLcode code) override {
    ReadStatus();
    if (code == CURLE_OK) return Finish(HttpResult::Finished, {});
    const std::string reason = ErrorText(code);
    Log(LogLevel::Warning, "HttpLibrary", reason);
    if (code != CURLE_OPERATION_TIMEDOUT) return Finish(HttpResult::Error, reason);
    Finish(WasSent() ? HttpResult::TimedOut : HttpResult::ConnectionTimedOut, reason);
  }
};

CurlHttp::CurlHttp(std::string certificates)
    : _network(std::make_unique<CurlNetwork>(std::move(certificates))) {}

CurlHttp::~CurlHttp() = default;

bool CurlHttp::HasNetwork() const { return HasRouteTo("198.51.100.1") || HasRouteTo("2001:db8::1"); }

// Reads the clock that libcurl uses for timeouts. It stops while the device sleeps.
static double SteadySeconds() {
  return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

uint64_t CurlHttp::Send(HttpRequest request) {
  if (_calls.empty()) _lastPoll = SteadySeconds();
  _calls.push_back(std::make_unique<Call>(++_last, std::move(request), *_network));
  return _last;
}

CurlHttp::Call* CurlHttp::Find(uint64_t number) {
  const auto found =
      std::find_if(_calls.begin(), _calls.end(), [&](auto& call) { return call->Number == number; });
  return found == _calls.end() ? nullptr : found->get();
}

void CurlHttp::Abort(uint64_t number) {
  Call* call = Find(number);
  if (!call || call->Ended) return;
  call->PendingChunk.clear();
  call->Finish(HttpResult::Aborted, "aborted");
}

void CurlHttp::Poll() {
  const double now = SteadySeconds();
  const double sinceLastPoll = now - std::exchange(_lastPoll, now);
  for (const auto& call : _calls) call->UpdateTimeouts(sinceLastPoll);
  _network->Poll();
  // Callbacks may send requests, which changes `_calls`. The calls themselves exist until they are removed
  // here.
  std::vector<Call*> calls;
  for (const auto& call : _calls) calls.push_back(call.get());
  for (Call* call : calls) {
    call->DeliverChunk();
    if (!call->Ended) continue;
    const auto entry = std::ranges::find(_calls, call, [](const auto& owner) { return owner.get(); });
    const std::unique_ptr<Call> ended = std::move(*entry);
    _calls.erase(entry);
    if (ended->Request.OnDone) RunGuarded("Http", [&] { ended->Request.OnDone(ended->Response); });
  }
}

}  // namespace engine
