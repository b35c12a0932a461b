// The one way to the game server.
#pragma once

#include <concepts>
#include <cstdint>
#include <memory>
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
  // frame goes along. One request is under way at a time, the others wait for it; what can't be answered
  // within 20 seconds fails. A player without an account gets one first. Every command ends: without a game
  // server, one frame later with FailedAndNoReply(false).
  static void Send(CommandList commands);
  // The same with a single command, made of the arguments.
  template <std::derived_from<Command> C, class... Args>
  static void Send(Args&&... args) {
    CommandList commands;
    commands.Add<C>(std::forward<Args>(args)...);
    Send(std::move(commands));
  }

  // From within the reply to a command: goes out at once, before all that wait.
  static void SendNext(CommandList commands);
  // The server may know better after so many seconds. When the player has another account by then, they fail.
  static void SendLater(CommandList commands, float seconds) {
    Send(std::move(commands), {.Pause = seconds});
  }

  // Whether there is a game server at all; players have none yet.
  static bool HasServer() { return !EndPoint("").empty(); }
  // The address of something on the game server, like "badwords"; empty while no server is set.
  static std::string EndPoint(std::string_view name);

 private:
  friend class BackendRequestHandler;
  friend class LoginCommand;
  // The server says that it doesn't know that account. As long as this lives, all requests for it wait for
  // the one that keeps it.
  struct AccountDoubt {
    int64_t UserId;
    size_t Denials = 0;
  };
  // Most wait for a login to end; some belong to it. Those that are repeated were refused, by the counter or
  // because the account wasn't known.
  struct Turn {
    bool IsWithinLogin = false, IsRepeat = false;
    std::shared_ptr<AccountDoubt> Doubt{};
    float Pause = 0;  // seconds before they go out
  };
  static void Send(CommandList commands, Turn turn);
  static engine::Routine WaitAndPerformSend(CommandList commands, Turn turn);
  static void PerformSend(CommandList commands, int64_t requestNo, Turn turn, double end);
  static bool IsFree();
  static bool IsInDoubt();

  static inline engine::PerRun<int64_t> _counter{0};
  // The request that is under way, and when it was sent, in seconds of game time; below 0 while there is
  // none.
  static inline engine::PerRun<int64_t> _underWay{0};
  static inline engine::PerRun<double> _requestStarted{-1};
  static inline engine::PerRun<std::weak_ptr<AccountDoubt>> _doubt;
};

}  // namespace game
