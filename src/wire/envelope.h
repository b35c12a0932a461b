// The envelopes of requests to the game server and of its responses. A request contains one message for each
// command. The response contains one reply for each command that was processed. The bodies are defined in the
// other headers of this folder.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "wire/message_types.h"

namespace wire {

// Identifies the player. The tokens are secret and must never be logged.
struct UserMetaData {
  int64_t userId = 0;  // 0 without an account
  std::string token;
  std::string fbId;  // the player's Facebook id, when connected
  std::string fbToken;
  int32_t restore = 0;  // 1: the client has to synchronise everything before it continues
  std::string UnknownFields;

  void Fields(auto& field) {
    field.Optional(1, userId);
    field.Optional(2, token);
    field.Optional(3, fbId);
    field.Optional(4, fbToken);
    field.Optional(5, restore);
  }
};

// A single command in a request, or a single reply in a response.
struct GenericMessage {
  MessageTypes type = MessageTypes::UNPARSED_MSG;
  std::optional<std::string> data;  // the body as bytes; none for types without a body
  int32_t id = 0;                   // index of the command in the request; the reply repeats it
  ResultCodes resultCode = ResultCodes::RESULT_SUCCESS;  // result of this command alone
  std::string UnknownFields;

  void Fields(auto& field) {
    field.Required(1, type);
    field.Bytes(2, data);
    field.Optional(3, id);
    field.Optional(4, resultCode);
  }
};

// A request from the game: the player and the commands.
struct Request {
  std::optional<UserMetaData> user;      // none before the first login
  std::vector<GenericMessage> messages;  // one for each command, in order
  int32_t syncId = 0;                    // the account's change counter, as last confirmed by the server
  std::string deviceId;                  // id of this installation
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

// The server's response to a Request. README.md explains how the game handles it.
struct Response {
  ResultCodes resultCode = ResultCodes::RESULT_SUCCESS;  // result of the request as a whole
  std::vector<GenericMessage> messages;  // replies; if several have the same id, the first one counts
  int32_t syncId = 0;                    // the account's change counter after this request; always required
  std::string lastDeviceId;              // device that last changed the player's progress; always required
  std::string UnknownFields;

  void Fields(auto& field) {
    field.Optional(1, resultCode);
    field.Repeated(2, messages);
    field.Optional(3, syncId);
    field.Optional(4, lastDeviceId);
  }
};

}  // namespace wire
