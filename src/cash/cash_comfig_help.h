// Cash mode: players earn money by winning levels, and a reward server manages their lives.
#pragma once

#include <functional>
#include <set>
#include <string>

#include "cash/cash_entities.h"
#include "engine/per_run.h"
#include "engine/routine.h"
#include "engine/signal.h"

namespace game {

// State of the claim for the last level's reward.
enum class ServiceRewardStatus {
  Null,         // nothing was claimed yet
  OnReward,     // the server hasn't confirmed the win yet, or the player has to retry the claim
  RewardFaild,  // never set
  RewardSuccess
};

// State of the request to start a level.
enum class ServiceGonextStatus {
  Null,         // no level has been started yet
  OnGonext,     // the request is pending
  GonextFaild,  // the player has to retry the request
  GonextSuccess
};

// Both statuses become `Complete` when it has been decided whether the game runs in cash mode.
enum class ServiceLoginStatus { Complete, NotComplete };
enum class ServiceRegisterStatus { Complete, NotComplete };

// The failed request that RetryNetDialog offers to retry.
enum class NetErrorType {
  None,
  GonextFaild,           // the start of a level
  RewardFaild,           // the claim of a reward
  AddStrengthByAdFaild,  // the claim of lives for a video
  WithdrawFaild
};

// Manages the player's money and lives in cash mode. Amounts of money are in cents. When a request that the
// player has triggered fails, a dialog offers to retry it. Background requests fail silently.
struct CashComfigHelp {
  static inline engine::PerRun<bool> IsCash{false};
  static inline engine::PerRun<ServiceLoginStatus> LoginStatus{ServiceLoginStatus::NotComplete};
  static inline engine::PerRun<ServiceRegisterStatus> RegisterStatus{ServiceRegisterStatus::NotComplete};
  static inline engine::PerRun<ServiceRewardStatus> RewardStatus{ServiceRewardStatus::Null};
  static inline engine::PerRun<ServiceGonextStatus> GonextStatus{ServiceGonextStatus::Null};

  // The player's balance, in cents.
  static inline engine::PerRun<int> Cash{0};
  // Amount of each withdrawal, in cents.
  static constexpr int WithDrawMoney = 2000;
  // Reward for the next win. The reward server counts claimed rewards instead of won levels, so its level
  // numbers, such as RewardEntity::Next, can differ from those that the player sees.
  static inline engine::PerRun<RewardEntity> LevelReward;
  // Whether the next claim pays money.
  static bool PaysCash();
  // Returns the player's next level that pays money; 0 if it is unknown or beyond the last level.
  static int NextCashLevel();
  // Raised when the server has sent the next reward.
  static inline engine::PerRun<engine::Signal<>> RewardChanged;

  // Number of videos that the player can still watch today to earn lives, and lives per video.
  static inline engine::PerRun<int> ResidueViewLifeADCount{5}, AddLifesCountEachView{2};
  static constexpr int AddCoinsCountEachView = 50;

  // Start the game without cash mode (OnOrganic) or with it (OnNonOrganic). OnNonOrganic also reads the
  // stored account and claims the reward for a win that the last run didn't claim.
  static void OnOrganic();
  static void OnNonOrganic();
  // Raises the player's progress to the number of levels that the reward server counts as won, for example
  // after a switch to another account. Never lowers it.
  static void ApplyLevel();

  // Reports to the server that a level has started and cost a life.
  static void OnGonext();
  // Whether the player may play: the server has confirmed the start of the level and the last win.
  static bool IsStartConfirmed();
  // Waits for the response to OnGonext, then claims the reward for a win. `multiple`: 2 if a video has
  // doubled the reward, else 1. Calls `onPaid` when the server has counted the win, even if that takes
  // several retries.
  static void OnReward(int multiple, std::function<void()> onPaid = {});
  static bool IsRewardPending() { return RewardStatus == ServiceRewardStatus::OnReward; }
  // Requests the player's lives from the reward server.
  static void OnQueryStrength();
  // Requests a withdrawal to this PayPal account.
  static void OnWithdraw(const std::string& account);
  // Reports that an interstitial was shown. Does nothing outside cash mode.
  static void OnQueryAdInterCount();
  // Give the player lives or coins for watching a video.
  static void OnAddStrengthByAd();
  static void OnAddCoinsByAd();
  // Retries a failed request. If the request was to start a level or to claim a reward, first checks that the
  // server hasn't processed it yet.
  static void Retry(NetErrorType type);

  // Returns the amount as text, such as "3.50".
  static std::string FormatDollars(int cents);

 private:
  static void LetServerManageLives(const UserEntity& user);
  static void ResumeClaim();
  static void ReportLevelStart();
  static int ExpectedLivesAfterStart();
  static void ReportWatchedVideo();
  static engine::Routine Claim();
  static void SendWithdrawal();
  static void RequestAccount();
  static void RetryStart(const UserEntity& user);
  static void RetryClaim(const UserEntity& user);
  static void OnWithdrawSuccess(const WithdrawEntity& reply);
  static void OnRewardSuccess(const RewardEntity& next);
  static void EndClaim();
  static void ApplyLives(int lives, int secondsToNext);
  static void ApplyLivesAndVideos(const StrengthEntity& reply);
  static void ApplyAccount(const UserEntity& user);

  static inline engine::PerRun<bool> _isSubscribedToLives{false};
  static inline engine::PerRun<int> _level{0};  // next level to be won, by the server's count
  static inline engine::PerRun<std::string> _token, _withdrawAccount;
  static inline engine::PerRun<int> _claimedMultiple{1}, _withdrawalCount{0};
  static inline engine::PerRun<int> _lastClaimedId{0};  // id of the last reward whose claim was confirmed
  static inline engine::PerRun<std::function<void()>> _onPaid;
  // Values from the time when a request was first sent. Retries use them instead of the current values, so
  // that the server processes the request only once.
  static inline engine::PerRun<int> _livesAfterStart{0}, _videosLeftBefore{0}, _withdrawalsBefore{0};
  // When the next life was due at that time (Clock::SecondsSinceStart).
  static inline engine::PerRun<double> _nextLifeAt{0};
  // Failed requests to retry when the response to RequestAccount arrives.
  static inline engine::PerRun<std::set<NetErrorType>> _pendingRetries;
};

}  // namespace game
