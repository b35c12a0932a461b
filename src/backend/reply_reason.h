// Results of commands sent to the game server.
#pragma once

#include "engine/enum_names.h"
#include "engine/http.h"
#include "wire/message_types.h"

namespace game {

enum class ReplyReason : int32_t {
  None,
  MsgTypeNotCorrect,  // the reply is for another type of command
  CanNotDeserialize,  // the reply is malformed
  NoId,               // the response has no reply to this command
  IdDoesNotMatch,
  InitFailed,        // the preceding login has failed
  FailedAndNoReply,  // not sent, or an exception while handling the response
  NoConnection,
  WaitingCloudResponse,
  // Result codes of the server, for the whole request or for a single command. Codes above 7 become
  // ResultUnknownBackendStatus.
  ResultSuccess,
  ResultFailGeneric,
  ResultFailParseError,
  ResultUnderMaintenance,
  ResultNoSuchUser,
  ResultInvalidToken,
  ResultInvalidFbConnectScenario,
  ResultOutOfSync,
  ResultUnknownBackendStatus,
  // State of the request, if there is no result code from the server.
  HttpInitial,
  HttpQueued,
  HttpProcessing,
  HttpFinished,  // the request has finished, but the response is invalid
  HttpError,
  HttpAborted,
  HttpConnectionTimedOut,
  HttpTimedOut,
  HttpNone,
};
engine::ValueNames EnumNames(ReplyReason);

ReplyReason AsReplyReason(wire::ResultCodes result);
ReplyReason AsReplyReason(engine::HttpResult result);

}  // namespace game
