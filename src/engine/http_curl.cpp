#include <curl/curl.h>

#include <algorithm>

#include "engine/guard.h"
#include "engine/http.h"
#include "engine/log.h"

namespace engine {
namespace {

constexpr size_t LargestBody = 64 * 1024 * 1024;
constexpr long PieceSize = 65536;

CURLM* StartMulti() {
  static const bool started = curl_global_init(CURL_GLOBAL_DEFAULT) == CURLE_OK;
  CURLM* multi = started ? curl_multi_init() : nullptr;
  if (!multi) throw std::runtime_error("the network can't be started");
  curl_multi_setopt(multi, CURLMOPT_MAX_HOST_CONNECTIONS, 4L);
  return multi;
}

std::string Encoded(CURL* easy, const std::string& text) {
  char* encoded = curl_easy_escape(easy, text.data(), int(text.size()));
  std::string result = encoded ? encoded : "";
  curl_free(encoded);
  return result;
}

}  // namespace

// One request under way. It stays at its place in memory: the library writes into it.
struct CurlHttp::Call {
  uint64_t Number;
  HttpRequest Request;
  HttpResponse Response{};
  std::string Arrived{};  // pieces that came since the last delivery
  bool Ended = false;
  CURLM* Multi;
  CURL* Easy = curl_easy_init();
  curl_slist* Headers = nullptr;
  curl_mime* Form = nullptr;
  char Error[CURL_ERROR_SIZE] = "";

  Call(uint64_t number, HttpRequest request, CURLM* multi, const std::string& certificates)
      : Number(number), Request(std::move(request)), Multi(multi) {
    SetUp();
    if (!certificates.empty()) curl_easy_setopt(Easy, CURLOPT_CAINFO, certificates.c_str());
    if (Request.Url.empty())
      End(HttpEnd::Error, "no address is set");
    else if (curl_multi_add_handle(Multi, Easy) != CURLM_OK)
      End(HttpEnd::Error, "it can't be sent");
  }
  ~Call() {
    curl_multi_remove_handle(Multi, Easy);
    curl_easy_cleanup(Easy);
    curl_slist_free_all(Headers);
    curl_mime_free(Form);
  }
  Call(const Call&) = delete;
  Call& operator=(const Call&) = delete;

  void End(HttpEnd end, std::string error) {
    if (std::exchange(Ended, true)) return;
    curl_multi_remove_handle(Multi, Easy);
    Response.End = end;
    Response.Error = std::move(error);
  }

  void SetUp() {
    curl_easy_setopt(Easy, CURLOPT_URL, Request.Url.c_str());
    curl_easy_setopt(Easy, CURLOPT_PRIVATE, this);
    curl_easy_setopt(Easy, CURLOPT_ERRORBUFFER, Error);
    curl_easy_setopt(Easy, CURLOPT_NOSIGNAL, 1L);
    curl_easy_setopt(Easy, CURLOPT_BUFFERSIZE, PieceSize);
    curl_easy_setopt(Easy, CURLOPT_FOLLOWLOCATION, 1L);
    curl_easy_setopt(Easy, CURLOPT_MAXREDIRS, 5L);
    // What began in safety is never led out of it.
    const char* protocols = Request.Url.starts_with("http:") ? "http,https" : "https";
    curl_easy_setopt(Easy, CURLOPT_PROTOCOLS_STR, protocols);
    curl_easy_setopt(Easy, CURLOPT_REDIR_PROTOCOLS_STR, protocols);
    curl_easy_setopt(Easy, CURLOPT_HEADERFUNCTION, &Call::TakeHeader);
    curl_easy_setopt(Easy, CURLOPT_HEADERDATA, this);
    curl_easy_setopt(Easy, CURLOPT_WRITEFUNCTION, &Call::TakeBody);
    curl_easy_setopt(Easy, CURLOPT_WRITEDATA, this);
    SetTimeouts();
    if (Request.Method == HttpRequest::Kind::Head) curl_easy_setopt(Easy, CURLOPT_NOBODY, 1L);
    if (Request.Method == HttpRequest::Kind::Post) SetPosted();
    if (!Request.User.empty()) {
      curl_easy_setopt(Easy, CURLOPT_USERNAME, Request.User.c_str());
      curl_easy_setopt(Easy, CURLOPT_PASSWORD, Request.Password.c_str());
    }
    for (const auto& [name, value] : Request.Headers)
      Headers = curl_slist_append(Headers, (name + ": " + value).c_str());
    Headers = curl_slist_append(Headers, "Expect:");  // else a long post waits a second for leave
    curl_easy_setopt(Easy, CURLOPT_HTTPHEADER, Headers);
  }

  void SetTimeouts() {
    curl_easy_setopt(Easy, CURLOPT_CONNECTTIMEOUT_MS, long(Request.ConnectTimeout * 1000));
    if (Request.OnPiece) {
      curl_easy_setopt(Easy, CURLOPT_LOW_SPEED_LIMIT, 1L);
      curl_easy_setopt(Easy, CURLOPT_LOW_SPEED_TIME, std::max(1L, long(Request.Timeout)));
    } else {
      curl_easy_setopt(Easy, CURLOPT_TIMEOUT_MS, long(Request.Timeout * 1000));
    }
  }

  void SetPosted() {
    const auto isFile = [](const HttpField& field) { return !field.FileName.empty(); };
    if (std::any_of(Request.Fields.begin(), Request.Fields.end(), isFile)) return SetForm();
    for (const HttpField& field : Request.Fields) {
      if (!Request.Body.empty()) Request.Body += '&';
      Request.Body += Encoded(Easy, field.Name) + '=' + Encoded(Easy, field.Value);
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

  static size_t TakeHeader(char* data, size_t, size_t size, void* self) {
    HttpResponse& response = static_cast<Call*>(self)->Response;
    std::string_view line(data, size);
    while (line.ends_with('\n') || line.ends_with('\r')) line.remove_suffix(1);
    if (line.starts_with("HTTP/")) response.Headers.clear();  // a redirection came before
    const size_t colon = line.find(':');
    if (colon == line.npos) return size;
    const size_t value = std::min(line.find_first_not_of(" \t", colon + 1), line.size());
    response.Headers.emplace_back(line.substr(0, colon), line.substr(value));
    return size;
  }

  static size_t TakeBody(char* data, size_t, size_t size, void* self) {
    Call& call = *static_cast<Call*>(self);
    std::string& body = call.Request.OnPiece ? call.Arrived : call.Response.Body;
    if (body.size() + size > LargestBody) return 0;  // ends the request with an error
    body.append(data, size);
    return size;
  }

  void ReadStatus() {
    long status = 0;
    curl_easy_getinfo(Easy, CURLINFO_RESPONSE_CODE, &status);
    Response.Status = int(status);
  }

  void TakeEnd(CURLcode code) {
    ReadStatus();
    if (code == CURLE_OK) return End(HttpEnd::Finished, {});
    curl_off_t sent = 0;
    curl_easy_getinfo(Easy, CURLINFO_PRETRANSFER_TIME_T, &sent);
    const HttpEnd timedOut = sent > 0 ? HttpEnd::TimedOut : HttpEnd::ConnectionTimedOut;
    const std::string why = Error[0] ? Error : curl_easy_strerror(code);
    Log(LogLevel::Warning, "HttpLibrary", why);
    End(code == CURLE_OPERATION_TIMEDOUT ? timedOut : HttpEnd::Error, why);
  }
};

CurlHttp::CurlHttp(std::string certificates) : _certificates(std::move(certificates)), _multi(StartMulti()) {}

CurlHttp::~CurlHttp() {
  _calls.clear();
  curl_multi_cleanup(_multi);
}

uint64_t CurlHttp::Send(HttpRequest request) {
  _calls.push_back(std::make_unique<Call>(++_last, std::move(request), _multi, _certificates));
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
  call->Arrived.clear();
  call->End(HttpEnd::Aborted, "aborted");
}

void CurlHttp::ReadEnds() {
  int left = 0;
  while (const CURLMsg* message = curl_multi_info_read(_multi, &left)) {
    if (message->msg != CURLMSG_DONE) continue;
    const CURLcode code = message->data.result;  // the message ends with the next call
    Call* call = nullptr;
    curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &call);
    call->TakeEnd(code);
  }
}

void CurlHttp::Poll() {
  if (_calls.empty()) return;
  int running = 0;
  curl_multi_perform(_multi, &running);
  ReadEnds();
  std::vector<uint64_t> numbers;  // callbacks may send and abort
  for (const auto& call : _calls) numbers.push_back(call->Number);
  for (const uint64_t number : numbers) {
    Call& call = *Find(number);
    if (!call.Arrived.empty()) {
      if (!call.Ended) call.ReadStatus();
      const std::string piece = std::exchange(call.Arrived, {});
      Guarded("Http", [&] { call.Request.OnPiece(call.Response, piece); });
    }
    if (!call.Ended) continue;
    const auto place = std::find_if(_calls.begin(), _calls.end(), [&](auto& c) { return c.get() == &call; });
    const std::unique_ptr<Call> ended = std::move(*place);
    _calls.erase(place);
    if (ended->Request.OnDone) Guarded("Http", [&] { ended->Request.OnDone(ended->Response); });
  }
}

}  // namespace engine
