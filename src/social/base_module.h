// Base class of the three modules that communicate with the teams server.
#pragma once

#include <functional>
#include <optional>
#include <string_view>

#include "engine/value.h"
#include "social/comic_json.h"
#include "social/social_error.h"

namespace engine {
class SocketIo;
}

namespace game {

class SocialSession;

// A response from the server. Its arguments are an error or null, followed by the requested content.
class SocialReply {
 public:
  SocialReply(std::string_view event, const engine::Value& arguments);

  // The error that the server has returned; none if the request succeeded.
  const std::optional<SocialError>& Error() const { return _error; }
  // Whether the server has confirmed the success by sending null as the error. Only a few requests require
  // this. For all others, any response without an error object counts as a success.
  bool IsErrorFree() const { return _arguments[0].IsNull(); }

  // The requested content: as raw JSON, as a record, or as an id. Read and ReadId return nothing if the
  // request failed or the content is invalid.
  const engine::Value& Content() const { return _arguments[1]; }
  template <class T>
  std::optional<T> Read() const {
    return !_error && Content().IsObject() ? ReadRecord<T>(Content()) : std::nullopt;
  }
  std::optional<int64_t> ReadId() const { return _error ? std::nullopt : AsId(Content()); }
  static std::optional<int64_t> AsId(const engine::Value& value);

 private:
  const engine::Value& _arguments;
  std::optional<SocialError> _error;
};

class BaseModule {
 protected:
  explicit BaseModule(SocialSession& session) : _socialSession(session) {}
  // Calls `handler` for each response named `event` on this connection.
  static void OnReply(engine::SocketIo& socket, const char* event,
                      std::function<void(const SocialReply& reply)> handler);

  SocialSession& _socialSession;
};

}  // namespace game
