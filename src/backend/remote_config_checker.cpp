#include "backend/remote_config_checker.h"

#include "backend/backend_caller.h"
#include "engine/format.h"
#include "engine/http.h"

namespace game {
namespace {

// The server responds with status 204 if it has no newer version.
bool HasNewContent(const engine::HttpResponse& response) {
  return response.Result == engine::HttpResult::Finished && response.Status == 200 && !response.Body.empty();
}

}  // namespace

void RemoteConfigChecker::Fetch(std::string_view name, int version,
                                std::function<void(const std::optional<std::string>&)> onDone) {
  engine::HttpRequest request{.Url = BackendCaller::EndPoint(name),
                              .Method = engine::HttpRequest::Kind::Post,
                              .Headers = {{"Accept", "application/x-protobuf"}},
                              .Fields = {{"version", engine::ToText(version)}},
                              .Timeout = 10};  // the connection to the store waits for this
  request.OnDone = [name = std::string(name), onDone = std::move(onDone)](const auto& response) {
    const bool isNew = HasNewContent(response);
    LogManager::Debug(LogTags::RemoteConfigChecker, "{0}: status {1}, new content: {2}", name,
                      response.Status, isNew);
    onDone(isNew ? std::optional(response.Body) : std::nullopt);
  };
  engine::Http::Current().Send(std::move(request));
}

}  // namespace game
