// Finds out at each start of the game whether the player earns real money (cash mode).
#pragma once

#include <functional>
#include <optional>
#include <string>

#include "cash/cash_entities.h"
#include "engine/per_run.h"
#include "engine/routine.h"

namespace game {

// Finds out whether the player earns money. If they have an account, the reward server decides. New players
// earn money if the attribution service reports that they came through a campaign. Without a reward server,
// nobody earns money.
class CashUserService {
 public:
  // Called when it is known whether the player earns money: OnNonOrganic if they do, OnOrganic if they don't.
  // OnNonOrganic can read the player's account with LoadCashUser.
  static inline engine::PerRun<std::function<void()>> OnOrganic, OnNonOrganic;
  static void StartEstimateCash();

  // The stored account, or none.
  static std::optional<UserEntity> LoadCashUser();
  // Stores a new account.
  static void HandleUserEntity(UserEntity user);

 private:
  static void LogIn(const UserEntity& user);
  static void RegisterWhenAttributed();
  static engine::Routine GiveUpLater();
  static void Register(bool organic);
  static void SaveLogin(UserEntity user);
  static void SaveCashUser(const UserEntity& user);
};

}  // namespace game
