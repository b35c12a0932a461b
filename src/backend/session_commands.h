// Commands sent when the game starts or returns to the foreground. They check for progress made on other
// devices and for required updates.
#pragma once

#include <string>
#include <utility>

#include "backend/command.h"
#include "wire/session_messages.h"

namespace game {

// Asks the server whether this device is up to date. If so, continues with
// CommandManager::SendGameStartCommands; if not, starts a synchronisation.
class PingCommand : public CommandOf<wire::MessageTypes::PING_MSG, NoBody, wire::PingResponseMessage> {
 private:
  void PerformSuccessOperation(Reply& reply) override;
  void FailedAndNoReply(bool) override;
};

// Requests the minimum version of the game, the number of the highest level, and the availability of the
// daily bonus. If the installed version is older than the minimum, asks the player to update.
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
