// Requests to the reward server, which pays players for winning levels.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "cash/cash_entities.h"
#include "engine/http.h"
#include "engine/per_run.h"

namespace game {

// Sends requests to the reward server. Each request calls `done` once, with null if there was no valid
// response. A change of scene doesn't cancel requests. While a request is pending, another one of the same
// type is dropped without a callback. Tokens and responses are never logged.
class CashServerService {
 public:
  template <class Entity>
  using Callback = std::function<void(const Entity*)>;

  static bool HasServer();
  // Creates an account. `organic`: the player isn't known to have come through an advertising campaign, so
  // they earn no money.
  static void Register(bool organic, Callback<UserEntity> done);
  static void Login(const std::string& token, Callback<UserEntity> done);
  // Reports the start of a level, which costs a life.
  static void Gonext(const std::string& token, int rewardId, Callback<StrengthEntity> done);
  static void QueryStrength(const std::string& token, Callback<StrengthEntity> done);
  // Claims the lives for watching a video. `videosLeft`: number of videos that the player could still watch
  // today, including this one.
  static void StrengthAdv(const std::string& token, int videosLeft, Callback<StrengthEntity> done);
  // Claims the reward for a win. The response contains the next reward.
  static void Reward(const std::string& token, int rewardId, int multiple, Callback<RewardEntity> done);
  static void Withdraw(const std::string& token, const std::string& account, int completedWithdrawals,
                       Callback<WithdrawEntity> done);
  // Reports that an interstitial was shown.
  static void QueryAdInterCount(const std::string& token);

 private:
  template <class Entity>
  static void Post(const char* path, std::vector<engine::HttpField> fields, Callback<Entity> done);
};

}  // namespace game
