// How a command ended.
#pragma once

#include "engine/enum_names.h"
#include "engine/http.h"
#include "wire/message_types.h"

namespace game {

enum class ReplyReason : int32_t {
  None,
  MsgTypeNotCorrect,  // the reply is one to another kind of command
  CanNotDeserialize,  // the reply can't be read
  NoId,               // the server's answer has no reply to this command
  IdDoesNotMatch,
  InitFailed,        // the login before it failed
  FailedAndNoReply,  // nothing was sent
  NoConnection,
  WaitingCloudResponse,
  // What the server said of the request or of this command: its result codes 0 to 7, then all others.
  ResultSuccess,
  ResultFailGeneric,
  ResultFailParseError,
  ResultUnderMaintenance,
  ResultNoSuchUser,
  ResultInvalidToken,
  ResultInvalidFbConnectScenario,
  ResultOutOfSync,
  ResultUnknownBackendStatus,
  // How the request ended when the server's answer says nothing.
  HttpInitial,
  HttpQueued,
  HttpProcessing,
  HttpFinished,  // an answer that is none of the game server's
  HttpError,
  HttpAborted,
  HttpConnectionTimedOut,
  HttpTimedOut,
  HttpNone,
};
engine::ValueNames EnumNames(ReplyReason);

ReplyReason AsReplyReason(wire::ResultCodes result);
ReplyReason AsReplyReason(engine::HttpEnd end);

}  // namespace game
