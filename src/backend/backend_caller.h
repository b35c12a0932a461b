// The one way to the game server.
#pragma once

#include <concepts>
#include <cstdint>
#include <string>
#include <string_view>
#include <utility>

#include "backend/command_list.h"
#include "engine/per_run.h"
#include "engine/routine.h"

namespace game {

class BackendCaller {
 public:
  // Sends the commands in one request, in that order, from the next frame on: what is stored within this
  // frame goes along. One request is under way at a time, the others wait for it. A player without an account
  // gets one first. Every command ends: without a game server, one frame later with FailedAndNoReply(false).
  static void Send(CommandList commands);
  // The same with a single command, made of the arguments.
  template <std::derived_from<Command> C, class... Args>
  static void Send(Args&&... args) {
    CommandList commands;
    commands.Add<C>(std::forward<Args>(args)...);
    Send(std::move(commands));
  }

  // The address of something on the game server, like "badwords"; empty while no server is set.
  static std::string EndPoint(std::string_view name);

 private:
  static engine::Routine WaitAndPerformSend(CommandList commands, int64_t requestNo);
  static void PerformSend(CommandList commands, int64_t requestNo);

  static inline engine::PerRun<int64_t> _counter{0};
  // When the request that is under way was sent, in seconds of game time; below 0 while there is none.
  static inline engine::PerRun<double> _requestStarted{-1};
};

}  // namespace game
