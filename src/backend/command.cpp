#include "backend/command.h"

#include "engine/guard.h"
#include "engine/type_name.h"
#include "shell/focus.h"
#include "shell/log_manager.h"

namespace game {

std::string Command::Name() const { return engine::TypeName(typeid(*this)); }

wire::GenericMessage Command::CreateBackendGenericMessage(int32_t id) {
  _id = id;
  _focusCounter = FocusCounter;
  return {.type = Type(), .data = Body(), .id = id, .UnknownFields = {}};
}

bool Command::IsOutdated() const { return _focusCounter != FocusCounter; }

// The request has succeeded, but the command itself may still have failed.
bool Command::OnSuccess(const wire::GenericMessage* reply) {
  ReplyReason reason = ReplyReason::None;
  engine::RunGuarded(Name(), [&] { reason = HandleReply(reply); });
  if (reason == ReplyReason::ResultSuccess) {
    LogManager::Debug(LogTags::Command, "Command succeeded: {0}, Id:{1}", Name(), _id);
    return true;
  }
  LogManager::Warning(LogTags::Command, "Command failed: {0}, Id:{1}, Reason:{2}", Name(), _id, reason);
  const bool isRejected = reason > ReplyReason::ResultSuccess;  // a result code other than success
  if (!isRejected)
    FailedAndNoReply(true);  // the reply is missing or invalid, so the server may have processed the command
  else if (!engine::RunGuarded(Name(), [this] { PerformFailureOperation(); }))
    FailedAndNoReply(false);  // the caller still has to get a result
  return false;
}

ReplyReason Command::HandleReply(const wire::GenericMessage* reply) {
  if (!reply) return ReplyReason::NoId;
  if (reply->id != _id) return ReplyReason::IdDoesNotMatch;
  const int replyType = int(Type()) + 1;  // see CommandOf
  if (int(reply->type) != replyType) return ReplyReason::MsgTypeNotCorrect;
  if (reply->resultCode != wire::ResultCodes::RESULT_SUCCESS) return AsReplyReason(reply->resultCode);
  try {
    HandleSuccess(reply->data.value_or(""));
    return ReplyReason::ResultSuccess;
  } catch (const wire::Error& error) {
    LogManager::Warning(LogTags::Command, "Cannot read the reply to {0}: {1}", Name(), error.what());
    return ReplyReason::CanNotDeserialize;
  }
}

void Command::OnFailure(bool mayHaveArrived, ReplyReason reason) {
  LogManager::Warning(LogTags::Command, "Command failed with its request: {0}, Id:{1}, Status:{2}", Name(),
                      _id, reason);
  FailedAndNoReply(mayHaveArrived);
}

}  // namespace game
