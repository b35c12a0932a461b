// The envelopes in which the game and its server talk. A request carries one message for each command, the
// response one for each answered command; their bodies are the messages of the other files.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "wire/message_types.h"

namespace wire {

// Who the player is. The tokens are secrets and never stand in a log.
struct UserMetaData {
  int64_t userId = 0;  // 0 without an account
  std::string token;
  std::string fbId;  // the player's Facebook id, when connected
  std::string fbToken;
  int32_t restore = 0;  // 1: the client has to synchronise everything before it goes on
  std::string UnknownFields;

  void Fields(auto& field) {
    field.Optional(1, userId);
    field.Optional(2, token);
    field.Optional(3, fbId);
    field.Optional(4, fbToken);
    field.Optional(5, restore);
  }
};

// One command or one reply.
struct GenericMessage {
  MessageTypes type = MessageTypes::UNPARSED_MSG;
  std::optional<std::string> data;  // the body, written on its own; none for types without a body
  int32_t id = 0;                   // the command's place in the request, from 0; the reply repeats it
  ResultCodes resultCode = ResultCodes::RESULT_SUCCESS;  // of this one command
  std::string UnknownFields;

  void Fields(auto& field) {
    field.Required(1, type);
    field.Bytes(2, data);
    field.Optional(3, id);
    field.Optional(4, resultCode);
  }
};

// What the game sends: who the player is, and the commands.
struct Request {
  std::optional<UserMetaData> user;      // none before the first login
  std::vector<GenericMessage> messages;  // one for each command, in order
  int32_t syncId = 0;                    // the last one that the server has confirmed
  std::string deviceId;                  // of this installation
  int32_t versionNo = 0;                 // the client's version
  std::string UnknownFields;

  void Fields(auto& field) {
    field.Optional(1, user);
    field.Repeated(2, messages);
    field.Optional(3, syncId);
    field.Optional(4, deviceId);
    field.Optional(5, versionNo);
  }
};

// The server's answer to a Request. README.md tells what the game makes of it.
struct Response {
  ResultCodes resultCode = ResultCodes::RESULT_SUCCESS;  // of the request as a whole
  std::vector<GenericMessage> messages;  // the replies; a command takes the first one with its id
  int32_t syncId = 0;                    // the player's counter after this request, in every answer
  std::string lastDeviceId;  // the device that changed the player's progress last; in every answer, too
  std::string UnknownFields;

  void Fields(auto& field) {
    field.Optional(1, resultCode);
    field.Repeated(2, messages);
    field.Optional(3, syncId);
    field.Optional(4, lastDeviceId);
  }
};

}  // namespace wire
