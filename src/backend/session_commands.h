// Commands that compare this device with the game server.
#pragma once

#include <string>
#include <utility>

#include "backend/command.h"
#include "wire/session_messages.h"

namespace game {

// Asks the server whether this device is up to date. If so, sends the commands for the map; if not, starts a
// synchronisation.
class PingCommand : public CommandOf<wire::MessageTypes::PING_MSG, NoBody, wire::PingResponseMessage> {
 private:
  void PerformSuccessOperation(Reply& reply) override;
  void FailedAndNoReply(bool) override;
};

// Requests the oldest supported version of the game, the highest level and whether there is a daily bonus. If
// this version is too old, asks the player to update.
class GetInfoCommand
    : public CommandOf<wire::MessageTypes::GET_INFO_MSG, NoBody, wire::GetInfoResponseMessage> {
 private:
  void PerformSuccessOperation(Reply& reply) override;
  void FailedAndNoReply(bool) override;
};

// Sends this device's analytics id.
class AutoLoginIdCommand : public CommandOf<wire::MessageTypes::AUTO_LOGIN_ID_MSG, wire::AutoLoginIdMessage,
                                            wire::AutoLoginIdResponseMessage> {
 public:
  explicit AutoLoginIdCommand(std::string id) : _id(std::move(id)) {}

 private:
  void Fill(Message& message) override { message.autoLoginId = _id; }
  void PerformSuccessOperation(Reply& reply) override;

  std::string _id;
};

}  // namespace game
