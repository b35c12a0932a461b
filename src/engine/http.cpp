#include "engine/http.h"

#include <strings.h>

#include <algorithm>
#include <stdexcept>

#include "engine/guard.h"

namespace engine {
namespace {
Http* current = nullptr;
}

std::optional<std::string> HttpResponse::Header(std::string_view name) const {
  for (const auto& [header, value] : Headers)
    if (header.size() == name.size() && ::strncasecmp(header.data(), name.data(), name.size()) == 0)
      return value;
  return {};
}

Http::Http() : _previous(std::exchange(current, this)) {}
Http::~Http() { current = _previous; }

Http& Http::Current() {
  if (!current) (new FakeHttp)->IsOffline = true;  // lives as long as the program
  return *current;
}

void FakeHttp::Respond(HttpResponse response) {
  if (_requests.empty()) throw std::logic_error("no request is pending");
  const HttpRequest request = std::move(_requests.front().Request);
  _requests.pop_front();
  if (request.OnChunk) {
    const std::string body = std::exchange(response.Body, {});
    if (!body.empty()) RunGuarded("Http", [&] { request.OnChunk(response, body); });
  }
  if (request.OnDone) RunGuarded("Http", [&] { request.OnDone(response); });
}

uint64_t FakeHttp::Send(HttpRequest request) {
  _requests.push_back({++_last, std::move(request)});
  return _last;
}

void FakeHttp::Abort(uint64_t number) {
  const auto found =
      std::find_if(_requests.begin(), _requests.end(), [&](auto& w) { return w.Number == number; });
  if (found == _requests.end()) return;
  _aborted.push_back(std::move(found->Request));
  _requests.erase(found);
}

void FakeHttp::Poll() {
  for (const HttpRequest& request : std::exchange(_aborted, {}))
    if (request.OnDone)
      RunGuarded("Http", [&] { request.OnDone({HttpResult::Aborted, 0, {}, "aborted", {}}); });
  if (!IsOffline) return;
  // Requests that a callback sends now fail in the next Poll.
  for (size_t left = _requests.size(); left > 0 && !_requests.empty(); --left)
    Respond({HttpResult::Error, 0, {}, "there is no network", {}});
}

}  // namespace engine
