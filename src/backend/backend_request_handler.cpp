#include "backend/backend_request_handler.h"

#include <algorithm>
#include <optional>

#include "data/fast_properties_helper.h"
#include "engine/guard.h"
#include "engine/http.h"
#include "shell/log_manager.h"

namespace game {
namespace {

std::optional<wire::Response> DeserializeResponse(const engine::HttpResponse& response, int64_t requestNo) {
  if (response.Status != 200 || response.Body.empty()) return {};
  try {
    return wire::Read<wire::Response>(response.Body);
  } catch (const wire::Error& error) {
    LogManager::Warning(LogTags::BackendRequestHandler, "Can not parse response: {0} for {1}", error.what(),
                        requestNo);
    return {};
  }
}

}  // namespace

void BackendRequestHandler::OnRequestFinished(const engine::HttpResponse& response) {
  LogManager::Debug(LogTags::BackendRequestHandler, "Request {0} ended with status {1} {2}", _requestNo,
                    response.Status, response.Error);
  // Doubtful is only what went out and got no whole answer.
  if (response.End != engine::HttpEnd::Finished) return Fail(response.Sent, AsReplyReason(response.End));
  const auto answer = DeserializeResponse(response, _requestNo);
  if (!answer) return Fail(false, ReplyReason::HttpFinished);
  if (answer->resultCode != wire::ResultCodes::RESULT_SUCCESS)
    return Fail(false, AsReplyReason(answer->resultCode));
  if (answer->syncId >= 0) FastPropertiesHelper::Instance()->SetSyncId(answer->syncId);
  int32_t id = 0;
  for (const auto& command : *Commands) {
    const auto reply = std::find_if(answer->messages.begin(), answer->messages.end(),
                                    [&](const wire::GenericMessage& message) { return message.id == id; });
    engine::Guarded("Reply to a command",
                    [&] { command->OnSuccess(reply == answer->messages.end() ? nullptr : &*reply); });
    ++id;
  }
}

void BackendRequestHandler::Fail(bool mayHaveArrived, ReplyReason reason) {
  for (const auto& command : *Commands)
    engine::Guarded("Failure of a command", [&] { command->OnFailure(mayHaveArrived, reason); });
}

}  // namespace game
