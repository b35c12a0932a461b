// Signing in to Facebook, and what follows from its answers.
#pragma once

#include <functional>
#include <string>

#include "engine/per_run.h"
#include "engine/routine.h"
#include "social/friends/facebook_session.h"

namespace game {

class FacebookExecutor {
 public:
  // Calls the action with whether the player has signed in, after asking him to when he hasn't. At once
  // without Facebook.
  static void Execute(std::function<void(bool isLoggedIn)> action);
  // Learns the player's name, unless it is known.
  static void SetName();
  // When Facebook doesn't accept the player any more, he isn't connected any more.
  static void ProcessError(const FacebookAnswer& answer);

 private:
  static engine::Routine LogIn(std::function<void(bool)> action);
  static inline engine::PerRun<bool> _loginIsInProgress{false};
};

}  // namespace game
