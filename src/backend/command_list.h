// Commands that travel to the game server together.
#pragma once

#include <concepts>
#include <memory>
#include <utility>
#include <vector>

#include "backend/command.h"

namespace game {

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

  // The commands, for the road.
  std::vector<std::unique_ptr<Command>>& operator*() { return _commands; }
  const std::vector<std::unique_ptr<Command>>& operator*() const { return _commands; }

 private:
  std::vector<std::unique_ptr<Command>> _commands;
};

}  // namespace game
