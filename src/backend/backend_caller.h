// Sends commands to the game server.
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
  // Sends the commands in one request, in this order. The request is created in the next frame or later, so
  // it includes changes made until the end of this frame. Only one request is pending at a time. Other
  // requests wait, and fail if they can't be completed within 20 seconds. If the player has no account yet, a
  // login first creates or restores one. Every command is notified of its result. If no game server is
  // configured, FailedAndNoReply(false) is called one frame later.
  static void Send(CommandList commands);
  // Sends a single command, constructed from the arguments.
  template <std::derived_from<Command> C, class... Args>
  static void Send(Args&&... args) {
    CommandList commands;
    commands.Add<C>(std::forward<Args>(args)...);
    Send(std::move(commands));
  }

  // Sends the commands after a delay, so that a server replica that lags behind can catch up. The commands
  // fail if the account changes in the meantime.
  static void SendLater(CommandList commands, float seconds) {
    Send(std::move(commands), {.Delay = seconds});
  }

  // Whether the address of a game server is set. The released game has none yet.
  static bool HasServer() { return !EndPoint("").empty(); }
  // Returns the address of a service on the game server, such as "badwords"; empty if no server is set.
  static std::string EndPoint(std::string_view name);

 private:
  friend class BackendRequestHandler;
  friend class LoginCommand;
  friend class SyncFullCommand;
  // State of a request that the server rejects because it doesn't know the account. The game keeps retrying
  // until it is clear whether the account exists. Meanwhile, all other requests for the account wait, and
  // fail after ten seconds.
  struct AuthRetryState {
    int64_t UserId;
    size_t Failures = 0;
  };
  // How a request is sent. `IsWithinLogin`: the request belongs to a login, so it doesn't wait until the
  // login has ended. `IsRetry`: the server has rejected the first attempt as out of sync (see ServerCounter).
  // `AuthRetry`: set if the server has rejected an earlier attempt because it didn't know the account.
  struct SendOptions {
    bool IsWithinLogin = false, IsRetry = false;
    std::shared_ptr<AuthRetryState> AuthRetry{};
    float Delay = 0;  // in seconds
  };
  static void Send(CommandList commands, SendOptions options);
  // Sends the commands immediately, before all requests that are waiting. Only call this while a command
  // handles its reply, because no other request is pending then.
  static void SendImmediately(CommandList commands);
  static engine::Routine WaitAndPerformSend(CommandList commands, SendOptions options);
  static engine::Routine SendAfterLogin(CommandList commands, int64_t requestNo, SendOptions options);
  static engine::Routine SendWhenFree(CommandList commands, int64_t requestNo, SendOptions options);
  static void PerformSend(CommandList commands, int64_t requestNo, SendOptions options, double deadline);
  static bool CanSendNow();
  static bool IsRetryingAuth();

  static inline engine::PerRun<int64_t> _counter{0};
  static inline engine::PerRun<int64_t> _pendingRequestNo{0};
  // When the pending request was sent, in seconds of game time; negative if no request is pending.
  static inline engine::PerRun<double> _requestStarted{-1};
  static inline engine::PerRun<std::weak_ptr<AuthRetryState>> _authRetry;
};

}  // namespace game
