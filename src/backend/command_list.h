// Commands that are sent to the game server in one request.
#pragma once

#include <algorithm>
#include <concepts>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "backend/command.h"
#include "engine/guard.h"

namespace game {

// Commands for one request. The server's replies to them are handled in the same order.
//   CommandList commands;
//   commands.Add<SyncLevelCommand>();
//   commands.Add<TcClaimCommand>(teamId, eventId);
//   BackendCaller::Send(std::move(commands));
class CommandList {
 public:
  template <std::derived_from<Command> C, class... Args>
  C& Add(Args&&... args) {
    auto command = std::make_unique<C>(std::forward<Args>(args)...);
    C& added = *command;
    _commands.push_back(std::move(command));
    return added;
  }
  bool Empty() const { return _commands.empty(); }
  // Returns the class names of all commands, for logs.
  std::string Names(std::string_view separator = "") const {
    std::string names;
    for (const auto& command : _commands) names.append(command->Name()).append(separator);
    return names;
  }
  // Timeout of the request, in seconds: the longest timeout of its commands, but at least ten.
  int GetTimeout() const {
    int timeout = 10;
    for (const auto& command : _commands) timeout = std::max(timeout, command->GetTimeout());
    return timeout;
  }

  // Removes all commands and reports their failure to each of them. `mayHaveArrived`: whether the server may
  // still have processed them.
  void Fail(bool mayHaveArrived, ReplyReason reason) {
    for (const auto& command : std::exchange(_commands, {}))
      engine::RunGuarded("Failure of a command", [&] { command->OnFailure(mayHaveArrived, reason); });
  }
  // Fails all commands without sending them.
  void FastFail(ReplyReason reason) { Fail(false, reason); }

  // Gives BackendCaller and BackendRequestHandler access to the commands.
  std::vector<std::unique_ptr<Command>>& operator*() { return _commands; }
  const std::vector<std::unique_ptr<Command>>& operator*() const { return _commands; }

 private:
  std::vector<std::unique_ptr<Command>> _commands;
};

}  // namespace game
