#include "social/base_module.h"

#include <cmath>

#include "engine/socket_io.h"
#include "shell/log_manager.h"

namespace game {

SocialReply::SocialReply(std::string_view event, const engine::Value& arguments) : _arguments(arguments) {
  const engine::Value& error = arguments[0];  // null if the request succeeded
  if (error.IsObject()) _error = SocialError(error);
  if (_error)
    LogManager::Debug(LogTags::BaseModule, "Response to {0} PROBLEM:{1} / {2}", event, _error->ErrorNo,
                      _error->ErrorMessage);
  else
    LogManager::Debug(LogTags::BaseModule, "Response to {0} OK.", event);
}

std::optional<int64_t> SocialReply::AsId(const engine::Value& value) {
  if (!value.IsNumber() || std::abs(value.AsNumber()) >= 0x1p53) return {};
  return std::llrint(value.AsNumber());
}

void BaseModule::OnReply(engine::SocketIo& socket, const char* event,
                         std::function<void(const SocialReply&)> handler) {
  socket.On(event, [event, handler = std::move(handler)](const engine::Value& arguments) {
    handler(SocialReply(event, arguments));
  });
}

}  // namespace game
