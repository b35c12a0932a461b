#include <algorithm>

#include "engine/base64.h"
#include "engine/clock.h"
#include "engine/curl_transfer.h"
#include "engine/guard.h"
#include "engine/http.h"
#include "engine/random.h"
#include "engine/sha1.h"
#include "engine/web_socket.h"
#include "engine/web_socket_frames.h"

namespace engine {
namespace {

constexpr size_t ChunkSize = 65536;
// Limits the work per frame, however fast the server sends.
constexpr int MaxChunksPerFrame = 16;
constexpr size_t MaxHandshakeSize = 65536, MaxReasonLength = 200;

std::string NewKey() {
  std::string bytes;
  for (const uint64_t half : {Random::Entropy(), Random::Entropy()})
    bytes.append(reinterpret_cast<const char*>(&half), sizeof half);
  return ToBase64(bytes);
}

// Returns the value that a server must derive from the key, to show that it supports WebSocket.
std::string AcceptKey(const std::string& key) {
  return ToBase64(Sha1(key + "258EAFA5-E914-47DA-95CA-C5AB0DC85B11"));
}

// Returns the HTTP request for switching to WebSocket. `url`: has already been accepted by libcurl.
std::string HandshakeRequest(const std::string& url, const std::string& key) {
  const std::unique_ptr<CURLU, decltype(&curl_url_cleanup)> parts(curl_url(), curl_url_cleanup);
  curl_url_set(parts.get(), CURLUPART_URL, url.c_str(), 0);
  const auto part = [&](CURLUPart which) {
    char* text = nullptr;
    curl_url_get(parts.get(), which, &text, 0);
    const std::string copy = text ? text : "";
    curl_free(text);
    return copy;
  };
  const std::string port = part(CURLUPART_PORT), query = part(CURLUPART_QUERY);
  return "GET " + part(CURLUPART_PATH) + (query.empty() ? "" : "?" + query) +
         " HTTP/1.1\r\nHost: " + part(CURLUPART_HOST) + (port.empty() ? "" : ":" + port) +
         "\r\nUpgrade: websocket\r\nConnection: Upgrade\r\nSec-WebSocket-Version: 13\r\nSec-WebSocket-Key: " +
         key + "\r\n\r\n";
}

}  // namespace

// A single connection. libcurl establishes it (name lookup, encryption, certificates); everything else
// happens here.
class CurlWebSockets::Connection : public CurlTransfer {
 public:
  enum class Stage { Connecting, Handshake, Open, Ended };

  Connection(uint64_t number, SocketRequest request, CurlNetwork& network)
      : CurlTransfer(network),
        Number(number),
        _request(std::move(request)),
        _deadline(Clock::Current().SecondsSinceStart() + _request.ConnectTimeout) {
    curl_easy_setopt(Easy, CURLOPT_URL, _request.Url.c_str());
    curl_easy_setopt(Easy, CURLOPT_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(Easy, CURLOPT_CONNECT_ONLY, 1L);
    curl_easy_setopt(Easy, CURLOPT_HTTP_VERSION, long(CURL_HTTP_VERSION_1_1));
    curl_easy_setopt(Easy, CURLOPT_CONNECTTIMEOUT_MS, long(_request.ConnectTimeout * 1000));
    if (!Begin()) End(SocketError::ConnectionFailed, "cannot open the connection");
  }

  const uint64_t Number;

  bool IsFinished() const { return _stage == Stage::Ended && !_pendingError; }

  void Send(FrameKind kind, std::string_view content) {
    if (_stage != Stage::Open) return;
    _sendBuffer += ToFrame(kind, content, uint32_t(Random::Entropy()));
    FlushSendBuffer();
  }

  void Close() {
    Send(FrameKind::Close, {});
    _stage = Stage::Ended;
    _pendingError.reset();
    Stop();
  }

  void Poll() {
    FlushSendBuffer();
    Receive();
    Deliver();
    if (_stage < Stage::Open && Clock::Current().SecondsSinceStart() > _deadline)
      End(SocketError::ConnectionTimedOut, "no response");
    if (!_pendingError) return;
    const auto [error, reason] = *std::exchange(_pendingError, {});
    RunGuarded("WebSocket", [&] { _request.OnEnd(error, reason); });
  }

 private:
  bool IsConnected() const { return _stage == Stage::Handshake || _stage == Stage::Open; }

  // Ends the connection. If there are several reasons, only the first is reported. Data that has already
  // arrived is still delivered.
  void End(SocketError error, std::string reason) {
    if (_stage == Stage::Ended) return;
    _stage = Stage::Ended;
    _pendingError = {error, std::move(reason)};
    Stop();
  }

  void EndWithError(std::string reason) {
    End(_stage == Stage::Open ? SocketError::ConnectionLost : SocketError::ConnectionFailed,
        std::move(reason));
  }

  void HandleResult(CURLcode code) override {
    const bool timedOut = code == CURLE_OPERATION_TIMEDOUT;
    if (code != CURLE_OK)
      return End(timedOut ? SocketError::ConnectionTimedOut : SocketError::ConnectionFailed, ErrorText(code));
    _stage = Stage::Handshake;
    _sendBuffer = HandshakeRequest(_request.Url, _key);
  }

  void FlushSendBuffer() {
    while (IsConnected() && !_sendBuffer.empty()) {
      size_t sent = 0;
      const CURLcode code = curl_easy_send(Easy, _sendBuffer.data(), _sendBuffer.size(), &sent);
      if (code == CURLE_AGAIN) return;
      if (code != CURLE_OK) return EndWithError(ErrorText(code));
      _sendBuffer.erase(0, sent);
    }
  }

  void Receive() {
    char chunk[ChunkSize];
    for (int i = 0; i < MaxChunksPerFrame && IsConnected(); ++i) {
      size_t size = 0;
      const CURLcode code = curl_easy_recv(Easy, chunk, sizeof chunk, &size);
      if (code == CURLE_AGAIN) return;
      if (code != CURLE_OK || size == 0) return EndWithError("the connection was lost");
      RunGuarded("WebSocket", _request.OnDataReceived);
      if (_stage == Stage::Open)
        _frames.Append({chunk, size});
      else
        HandleHandshake({chunk, size});
    }
  }

  void HandleHandshake(std::string_view chunk) {
    _handshake += chunk;
    const size_t end = _handshake.find("\r\n\r\n");
    const bool isComplete = end != _handshake.npos;
    if (!isComplete && _handshake.size() < MaxHandshakeSize) return;
    const std::string lines = _handshake.substr(0, end);
    const bool isAccepted = lines.starts_with("HTTP/1.1 101") && lines.find(AcceptKey(_key)) != lines.npos;
    if (!isComplete || !isAccepted)
      return EndWithError("unexpected response: " +
                          lines.substr(0, std::min(lines.find('\r'), MaxReasonLength)));
    _stage = Stage::Open;
    _frames.Append(std::string_view(_handshake).substr(end + 4));
    RunGuarded("WebSocket", _request.OnOpen);
  }

  void Deliver() {
    try {
      while (!IsFinished()) {
        const auto message = _frames.Next();
        if (!message) return;
        if (message->Kind == FrameKind::Close) return HandleClose(message->Content);
        if (message->Kind == FrameKind::Ping) Send(FrameKind::Pong, message->Content);
        if (message->Kind == FrameKind::Text)
          RunGuarded("WebSocket", [&] { _request.OnText(message->Content); });
      }
    } catch (const std::exception& error) {
      End(SocketError::BrokenRules, error.what());
    }
  }

  // Handles a close frame from the server. `content`: a code of two bytes, optionally followed by a reason as
  // text.
  void HandleClose(const std::string& content) {
    Send(FrameKind::Close, content.substr(0, 2));
    End(SocketError::Closed, content.substr(std::min<size_t>(2, content.size())));
  }

  const SocketRequest _request;
  const double _deadline;
  const std::string _key = NewKey();
  Stage _stage = Stage::Connecting;
  std::string _sendBuffer, _handshake;
  FrameReader _frames;
  std::optional<std::pair<SocketError, std::string>> _pendingError;  // error to be reported by Poll
};

CurlWebSockets::CurlWebSockets(CurlHttp& http) : _http(http) {}
CurlWebSockets::~CurlWebSockets() = default;

CurlWebSockets::Connection* CurlWebSockets::Find(uint64_t number) {
  const auto found = std::find_if(_connections.begin(), _connections.end(),
                                  [&](auto& connection) { return connection->Number == number; });
  return found == _connections.end() ? nullptr : found->get();
}

uint64_t CurlWebSockets::Open(SocketRequest request) {
  _connections.push_back(std::make_unique<Connection>(++_last, std::move(request), *_http._network));
  return _last;
}

void CurlWebSockets::Send(uint64_t number, std::string_view text) {
  if (Connection* connection = Find(number)) connection->Send(FrameKind::Text, text);
}

void CurlWebSockets::Close(uint64_t number) {
  if (Connection* connection = Find(number)) connection->Close();
}

void CurlWebSockets::Poll() {
  // Connections that a callback opens are first polled in the next frame.
  for (size_t i = 0, count = _connections.size(); i < count; ++i) _connections[i]->Poll();
  std::erase_if(_connections, [](auto& connection) { return connection->IsFinished(); });
}

}  // namespace engine
