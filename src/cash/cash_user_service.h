// Decides once per run whether the player earns money.
#pragma once

#include <functional>
#include <optional>
#include <string>

#include "cash/cash_entities.h"
#include "engine/per_run.h"
#include "engine/routine.h"

namespace game {

// Finds out whether the player earns money. If the player has an account, the reward server decides. A new
// player gets an account as soon as the attribution service has reported how the game was installed, and
// earns money if they came through a campaign. Without a reward server, nobody earns money. Without a key for
// the attribution service, no new player does. Neither case causes a delay.
class CashUserService {
 public:
  // One of these is called as soon as it is clear whether the player earns money. The new account is already
  // stored when OnNonOrganic is called.
  static inline engine::PerRun<std::function<void()>> OnOrganic, OnNonOrganic;
  static void StartEstimateCash();

  // The stored account, or none.
  static std::optional<UserEntity> LoadCashUser();
  // Stores the account that a login has returned, but keeps the token from the registration.
  static void SaveLogin(UserEntity user);
  // Stores a new account.
  static void HandleUserEntity(UserEntity user);

 private:
  static engine::Routine GiveUpLater();
  static void NotifyDecision(bool organic);
  static void Register(bool organic);
  static void SaveCashUser(const UserEntity& user);
};

}  // namespace game
