// Commands sent when the game starts or returns to the foreground. They check for progress made on other
// devices and for required updates.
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
// the installed version is no longer supported, asks the player to update.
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
