// Command that creates or restores an account if the player has none on this device.
#pragma once

#include <memory>

#include "backend/command_list.h"
#include "engine/per_run.h"
#include "wire/session_messages.h"

namespace game {

// Restores the account from the backup in the cloud, or gets a new one. Then sends the commands that have
// waited for the login. Sent automatically by BackendCaller.
class LoginCommand
    : public CommandOf<wire::MessageTypes::LOGIN_MSG, wire::LoginMessage, wire::LoginResponseMessage> {
 public:
  explicit LoginCommand(CommandList afterLogin);
  // Whether a login is in progress. A login that restores an account lasts until the account's progress has
  // arrived.
  static bool IsInProgress() { return !_pendingLogin->expired(); }

 private:
  void Fill(Message& message) override;
  void PerformSuccessOperation(Reply& reply) override;
  void FailedAndNoReply(bool) override;
  void RestoreProgress();

  static inline engine::PerRun<std::weak_ptr<CommandList>> _pendingLogin;
  std::shared_ptr<CommandList> _afterLogin;  // deleted when the login ends, so that _pendingLogin expires
};

}  // namespace game
