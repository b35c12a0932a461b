// What the three modules that speak with the teams server have in common.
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

// An answer of the server: what went wrong or null, and then what was asked for.
class SocialReply {
 public:
  SocialReply(std::string_view event, const engine::Value& arguments);

  // Why the request failed; none when it succeeded.
  const std::optional<SocialError>& Error() const { return _error; }
  // It says that nothing went wrong. (Most answers count as a success with anything that is no error.)
  bool IsErrorFree() const { return _arguments[0].IsNull(); }

  // What was asked for, as it came, as a record, or as an id: none when the request failed, or when it can't
  // be read.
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
  // Takes the answers of that name from a connection.
  static void OnReply(engine::SocketIo& socket, const char* event,
                      std::function<void(const SocialReply& reply)> handler);

  SocialSession& _socialSession;
};

}  // namespace game
