// Logging in with the player's friends.
#pragma once

#include "engine/per_run.h"

namespace game {

// What is shown after a login or logout.
enum class FacebookDialogRequest {
  None,
  LoginInOk,
  LogOutOk,
  LogoutFailed,
  AskLife,
  NoSceneLoad,
  NoSceneLoadNoDialog
};

struct LoginUtils {
  static inline engine::PerRun<bool> LoginInprogress{false};
  // The map still has to tell the player of it.
  static inline engine::PerRun<FacebookDialogRequest> LatestEvent{FacebookDialogRequest::None};

  // Facebook doesn't know the player any more: the connection ends, the account and its progress stay.
  static void SoftLogout();
};

}  // namespace game
