// An account for a player who has none.
#pragma once

#include <memory>

#include "backend/command_list.h"
#include "engine/per_run.h"
#include "wire/session_messages.h"

namespace game {

// Gets the account of the cloud's backup, or a new one, and then sends what waited for it. BackendCaller
// sends it by itself.
class LoginCommand
    : public CommandOf<wire::MessageTypes::LOGIN_MSG, wire::LoginMessage, wire::LoginResponseMessage> {
 public:
  explicit LoginCommand(CommandList afterLogin);
  // Whether there is one that hasn't ended. One that brings the progress of an account ends when that is
  // here.
  static bool InProgress() { return !_running->expired(); }

 private:
  void Fill(Message& message) override;
  void PerformSuccessOperation(Reply& reply) override;
  void FailedAndNoReply(bool) override;

  static inline engine::PerRun<std::weak_ptr<CommandList>> _running;
  std::shared_ptr<CommandList> _afterLogin;  // lives as long as the login
};

}  // namespace game
