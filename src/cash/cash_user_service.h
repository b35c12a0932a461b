// Decides once in each run whether the player earns money.
#pragma once

#include <functional>
#include <optional>
#include <string>

#include "cash/cash_entities.h"
#include "engine/per_run.h"
#include "engine/routine.h"

namespace game {

// Who has an account at the reward server is what that server says. Whoever hasn't gets one, as soon as the
// attribution service has told how the game was installed: through a campaign, the player earns money.
// Without the server, or the key of that service, nobody does, and nothing waits.
class CashUserService {
 public:
  // One of them is called with the decision. For OnNonOrganic, the account is stored.
  static inline engine::PerRun<std::function<void()>> OnOrganic, OnNonOrganic;
  static void StartEstimateCash();

  // The stored account, or none.
  static std::optional<UserEntity> LoadCashUser();
  // Stores what a login said. Its token stays the one that was given at the registration.
  static void SaveLogin(UserEntity user);
  // Stores a new account.
  static void HandleUserEntity(UserEntity user);

 private:
  static engine::Routine GiveUpWaiting();
  static void Decide(bool organic);
  static void Register(bool organic);
  static void SaveCashUser(const UserEntity& user);
};

}  // namespace game
