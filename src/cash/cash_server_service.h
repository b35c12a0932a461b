// The one way to the reward server, which pays players for levels.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "cash/cash_entities.h"
#include "engine/http.h"
#include "engine/per_run.h"

namespace game {

// Each request calls back once: with the answer, or with none when there is no usable one. It outlives
// scenes. A request of a kind that is under way already is dropped without a call. Tokens and answers reach
// no log.
class CashServerService {
 public:
  template <class Entity>
  using Done = std::function<void(const Entity*)>;

  static bool HasServer();
  // Makes an account; `organic` for a player who plays without money.
  static void Register(bool organic, Done<UserEntity> done);
  static void Login(const std::string& token, Done<UserEntity> done);
  // A level begins, and costs a life.
  static void Gonext(const std::string& token, int rewardId, Done<StrengthEntity> done);
  static void QueryStrength(const std::string& token, Done<StrengthEntity> done);
  // A video was seen for lives; so many were still allowed before.
  static void StrengthAdv(const std::string& token, int videosLeft, Done<StrengthEntity> done);
  // A level was won. The answer tells the next reward.
  static void Reward(const std::string& token, int rewardId, int multiple, Done<RewardEntity> done);
  // So many withdrawals were made before.
  static void Withdraw(const std::string& token, const std::string& account, int made,
                       Done<WithdrawEntity> done);
  // An advert was shown over the whole screen.
  static void QueryAdInterCount(const std::string& token);

 private:
  template <class Entity>
  static void Post(const char* path, std::vector<engine::HttpField> fields, Done<Entity> done);
};

}  // namespace game
