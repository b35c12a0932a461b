// Whether this device and the game server agree.
#pragma once

#include <string>
#include <utility>

#include "backend/command.h"
#include "wire/session_messages.h"

namespace game {

// Asks whether this device has what the server has. If so, the commands for the map follow; else both are
// synchronised.
class PingCommand : public CommandOf<wire::MessageTypes::PING_MSG, NoBody, wire::PingResponseMessage> {
 private:
  void PerformSuccessOperation(Reply& reply) override;
  void FailedAndNoReply(bool) override;
};

// Asks which clients the server takes, which levels it knows, and whether there is a daily bonus. A client
// that is too old has to be updated.
class GetInfoCommand
    : public CommandOf<wire::MessageTypes::GET_INFO_MSG, NoBody, wire::GetInfoResponseMessage> {
 private:
  void PerformSuccessOperation(Reply& reply) override;
  void FailedAndNoReply(bool) override;
};

// Tells the server by which id analytics know this device.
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
