// Signs the player in to Facebook, and handles errors from Facebook.
#pragma once

#include <functional>
#include <string>

#include "engine/per_run.h"
#include "engine/routine.h"
#include "social/friends/facebook_session.h"

namespace game {

class FacebookExecutor {
 public:
  // Asks the player to sign in if they haven't yet, then calls `action`. If Facebook isn't available, calls
  // `action` at once.
  static void Execute(std::function<void(bool isLoggedIn)> action);
  // Requests the player's name from Facebook if it isn't stored yet.
  static void SetName();
  // Disconnects the player if Facebook no longer accepts their token.
  static void ProcessError(const FacebookResponse& response);

 private:
  static engine::Routine LogIn(std::function<void(bool)> action);
  static inline engine::PerRun<bool> _loginIsInProgress{false};
};

}  // namespace game
