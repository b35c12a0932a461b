// What the game knows of cash mode, in which players earn money and a reward server owns their lives.
#pragma once

#include "engine/per_run.h"

namespace game {

// How far the reward of the last level has come.
enum class ServiceRewardStatus { Null, OnReward, RewardFaild, RewardSuccess };

// Whether the reward server has agreed that a level begins.
enum class ServiceGonextStatus { Null, OnGonext, GonextFaild, GonextSuccess };

// Whether it is decided that the player is, or isn't, in cash mode.
enum class ServiceLoginStatus { Complete, NotComplete };
enum class ServiceRegisterStatus { Complete, NotComplete };

struct CashComfigHelp {
  // Whether this run of the game is in cash mode.
  static inline engine::PerRun<bool> IsCash{false};
  static inline engine::PerRun<ServiceLoginStatus> LoginStatus{ServiceLoginStatus::NotComplete};
  static inline engine::PerRun<ServiceRegisterStatus> RegisterStatus{ServiceRegisterStatus::NotComplete};
  static inline engine::PerRun<ServiceRewardStatus> RewardStatus{ServiceRewardStatus::Null};
  static inline engine::PerRun<ServiceGonextStatus> GonextStatus{ServiceGonextStatus::Null};
  // Claims the reward of the level that was won, so many times.
  static void OnReward(int multiple) {}

  // It is decided that the player isn't in cash mode, or is. Without a reward server nobody has an account
  // there, and both mean the same.
  static void OnOrganic() {
    IsCash = false;
    LoginStatus = ServiceLoginStatus::Complete;
    RegisterStatus = ServiceRegisterStatus::Complete;
  }
  static void OnNonOrganic() { OnOrganic(); }
};

}  // namespace game
