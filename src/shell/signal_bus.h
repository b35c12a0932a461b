// What the reward server and the attribution service answered, for whoever waits for it.
#pragma once

#include "engine/per_run.h"
#include "engine/signal.h"

namespace game {

struct AttributionConversionData;
struct RewardEntity;
struct StrengthCostEntity;
struct StrengthEntity;
struct UserEntity;
struct WithdrawEntity;

struct AttributionSignals {
  engine::Signal<const AttributionConversionData&> OnReceiveConversionData;
};

// One pair for each kind of request.
struct CashServerSignals {
  engine::Signal<const UserEntity&> OnRegisterSuccess;
  engine::Signal<> OnRegisterFailed;
  engine::Signal<const UserEntity&> OnLoginSuccess;
  engine::Signal<> OnLoginFailed;
  engine::Signal<const StrengthCostEntity&> OnGonextSuccess;
  engine::Signal<> OnGonextFailed;
  engine::Signal<const StrengthEntity&> OnQueryStrengthSuccess;
  engine::Signal<> OnQueryStrengthFailed;
  engine::Signal<const StrengthEntity&> OnStrengthAdvSuccess;
  engine::Signal<> OnStrengthAdvFailed;
  engine::Signal<const RewardEntity&> OnRewardSuccess;
  engine::Signal<> OnRewardFailed;
  engine::Signal<const WithdrawEntity&> OnWithdrawSuccess;
  engine::Signal<> OnWithdrawFailed;
  engine::Signal<int> OnQueryAdInterSuccess;
  engine::Signal<> OnQueryAdInterFailed;
};

//   SignalBus::CashServer->OnLoginSuccess.Subscribe(*this, [this](const UserEntity& user) { … });
struct SignalBus {
  static inline engine::PerRun<AttributionSignals> Attribution;
  static inline engine::PerRun<CashServerSignals> CashServer;
};

}  // namespace game
