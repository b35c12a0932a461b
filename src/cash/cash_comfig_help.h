// The cash mode of this run, in which players earn money and a reward server owns their lives.
#pragma once

#include <functional>
#include <set>
#include <string>

#include "cash/cash_entities.h"
#include "engine/per_run.h"
#include "engine/routine.h"
#include "engine/signal.h"

namespace game {

// How far the reward of the last level has come.
enum class ServiceRewardStatus { Null, OnReward, RewardFaild, RewardSuccess };

// Whether the reward server has agreed that a level begins.
enum class ServiceGonextStatus { Null, OnGonext, GonextFaild, GonextSuccess };

// Whether it is decided that the player is, or isn't, in cash mode.
enum class ServiceLoginStatus { Complete, NotComplete };
enum class ServiceRegisterStatus { Complete, NotComplete };

// What the server didn't answer, for the dialog that asks it again.
enum class NetErrorType { None, GonextFaild, RewardFaild, AddStrengthByAdFaild, WithdrawFaild };

// Money is in cents. What the player began has one dialog that asks him to try again, however often it fails;
// what the game asks by itself fails without a word.
struct CashComfigHelp {
  static inline engine::PerRun<bool> IsCash{false};
  static inline engine::PerRun<ServiceLoginStatus> LoginStatus{ServiceLoginStatus::NotComplete};
  static inline engine::PerRun<ServiceRegisterStatus> RegisterStatus{ServiceRegisterStatus::NotComplete};
  static inline engine::PerRun<ServiceRewardStatus> RewardStatus{ServiceRewardStatus::Null};
  static inline engine::PerRun<ServiceGonextStatus> GonextStatus{ServiceGonextStatus::Null};

  // The player's balance.
  static inline engine::PerRun<int> Cash{0};
  // What can be withdrawn at once.
  static constexpr int WithDrawMoney = 2000;
  // The next reward. The server counts levels by the rewards that were claimed, also of the league's stages,
  // and so it may be behind the player, who has won some without it, or ahead.
  static inline engine::PerRun<RewardEntity> LevelReward;
  // Whether the win that is claimed next brings money.
  static bool BringsCash();
  // The player's level that brings money next; 0 while nobody knows, and beyond the last one.
  static int NextCashLevel();
  // Any of these has changed.
  static inline engine::PerRun<engine::Signal<>> RewardChanged;

  // Videos for lives that are still allowed today, and how many lives each one brings.
  static inline engine::PerRun<int> ResidueViewLifeADCount{5}, AddLifesCountEachView{2};
  static constexpr int AddCoinsCountEachView = 50;

  // It is decided that the player isn't in cash mode, or is: then the account is stored. A level that was won
  // when the game ended is claimed now.
  static void OnOrganic();
  static void OnNonOrganic();
  // Levels that the reward server knows to be won are won, whatever progress another account has brought.
  // None is taken away.
  static void MatchLevel();

  // A level begins; a life was taken for it.
  static void OnGonext();
  // Whether the server has agreed to it and knows of the last win, so that the player can play.
  static bool IsStartAgreed();
  // The level was won. The reward is claimed so many times, as soon as the server has answered for the start.
  // `paid` is called once the server knows of the win, however often it has to be asked.
  static void OnReward(int multiple, std::function<void()> paid = {});
  static bool IsRewardPending() { return RewardStatus == ServiceRewardStatus::OnReward; }
  // Asks how the lives stand.
  static void OnQueryStrength();
  // Sends what can be withdrawn to that account.
  static void OnWithdraw(const std::string& account);
  // An advert was shown over the whole screen, in either mode.
  static void OnQueryAdInterCount();
  // A video was seen for lives, or for coins.
  static void OnAddStrengthByAd();
  static void OnAddCoinsByAd();
  // Asks the server once more. Where it may have acted already, the player's account is read first.
  static void Retry(NetErrorType type);

  // "3.50"
  static std::string Dollars(int cents);

 private:
  static void SendStart();
  static int LivesIfStarted();
  static void SendVideo();
  static engine::Routine Claim();
  static void SendWithdrawal();
  static void ReadAccount();
  static void RepeatStart(const UserEntity& user);
  static void RepeatClaim(const UserEntity& user);
  static void OnWithdrawSuccess(const WithdrawEntity& reply);
  static void OnRewardSuccess(const RewardEntity& next);
  static void EndClaim();
  static void ApplyLives(int lives, int secondsToNext);
  static void ApplyReward(const UserEntity& user);

  static inline engine::PerRun<bool> _hearsOfLives{false};
  static inline engine::PerRun<int> _level{0};  // the one that the server expects next
  static inline engine::PerRun<std::string> _token, _withdrawAccount;
  static inline engine::PerRun<int> _currentMultiple{1}, _alreadyRewardCount{0};
  static inline engine::PerRun<int> _claimed{0};  // the reward that was counted last
  static inline engine::PerRun<std::function<void()>> _paid;
  // How things stood when something was asked for last. The server knows by them that it is asked again, and
  // acts once; so what is learned meanwhile doesn't change them.
  static inline engine::PerRun<int> _livesAfterStart{0}, _videosBefore{0}, _withdrawalsBefore{0};
  static inline engine::PerRun<double> _nextLife{0};  // when it was due then
  // What waits for the player's account before it is repeated.
  static inline engine::PerRun<std::set<NetErrorType>> _inDoubt;
};

}  // namespace game
