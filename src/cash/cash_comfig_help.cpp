#include "cash/cash_comfig_help.h"

#include <algorithm>
#include <optional>
#include <utility>

#include "adverts/ad_mediation_agent.h"
#include "board/abstract_tap_listener.h"
#include "board/level.h"
#include "board/level_builder.h"
#include "board/level_outcome.h"
#include "cash/cash_server_service.h"
#include "cash/cash_user_service.h"
#include "cash/retry_net_dialog.h"
#include "data/inventory_helper.h"
#include "data/inventory_item_type.h"
#include "data/keys.h"
#include "data/level_helper.h"
#include "data/life_status_helper.h"
#include "data/simple_db_property_dao.h"
#include "engine/clock.h"
#include "engine/format.h"
#include "engine/guard.h"
#include "levels/level_record.h"
#include "shell/log_manager.h"
#include "shell/task.h"
#include "ui/dialog_manager.h"
#include "ui/toast_manager.h"

namespace game {
namespace {

constexpr const char* context = "CashComfigHelp";

int Stored(const StoredKey& key) {
  return NumberOrZero(SimpleDbPropertyDao::Instance()->FindValueByKey(key));
}

void Store(const StoredKey& key, int number) {
  SimpleDbPropertyDao::Instance()->UpdateOrCreateValueByKey(key, std::to_string(number));
}

bool IsStartPending() { return CashComfigHelp::GonextStatus == ServiceGonextStatus::OnGonext; }

// Blocks the board until the reward server has confirmed the start of this attempt and the last win. The
// loading screen only waits for the response: if the request fails, a dialog over the board offers to retry.
engine::Routine WaitForStartConfirmation() {
  const InputBlocker blocker = BlockInput();
  engine::Hold levelStart = LevelBuilder::Instance()->HoldLevelStart();
  co_await engine::Until([] { return !IsStartPending(); });
  levelStart.Release();
  co_await engine::Until(CashComfigHelp::IsStartConfirmed);
}

// Called for every attempt, including retries of the same level.
void OnAttemptStarted(const LevelOutcome&) {
  Level* level = LevelBuilder::ActiveLevel();
  if (level && !CashComfigHelp::IsStartConfirmed()) level->StartRoutine(WaitForStartConfirmation());
}
const LevelListener startListener{LevelStep::ConfirmStart, OnAttemptStarted};

// Records the claim as soon as the last goal is met, so that the reward isn't lost if the game ends before
// the claim is sent.
void RecordClaim(const LevelOutcome& outcome) {
  if (!CashComfigHelp::IsCash || outcome.IsTest) return;
  Store(KeyPendingCashClaim, CashComfigHelp::LevelReward->Id);
  if (outcome.IsLeague()) Store(KeyCashLeagueStages, Stored(KeyCashLeagueStages) + 1);
}
const LevelListener claimRecorder{LevelStep::SavePendingWin, RecordClaim};

int UnclaimedRewardId() { return Stored(KeyPendingCashClaim); }

// Deletes the record of the claim. If the disk is full, the record stays, which is harmless: the server
// doesn't pay twice, and the next win overwrites it.
void DeleteClaimRecord() {
  engine::RunGuarded(context, [] {
    for (const StoredKey key : {KeyPendingCashClaim, KeyDoubledCashReward})
      SimpleDbPropertyDao::Instance()->DeleteByKey(key);
  });
}

// Returns the amount that the server has paid for a claimed reward, in cents.
int PaidAmount(const RewardEntity& reward, int claimedMultiple) {
  if (!reward.IsMoney()) return 0;
  if (reward.CanBeDoubled()) return reward.Amount * claimedMultiple;
  return reward.Multiple == 1 ? reward.Amount : 0;
}

void LogResult(const char* request, const void* reply) {
  LogManager::Debug(LogTags::BaseModule, "Cash : {0}{1}", request, reply ? "Success" : "Failed");
}

// Ends the wait of the start scene, which opens the map or a level when both statuses are complete.
void CompleteLogin(const std::optional<UserEntity>& user, bool isCash) {
  if (user) AdMediationAgent::SetUserId(user->TokenPrefix);
  CashComfigHelp::IsCash = isCash;
  CashComfigHelp::LoginStatus = ServiceLoginStatus::Complete;
  CashComfigHelp::RegisterStatus = ServiceRegisterStatus::Complete;
}

}  // namespace

std::string CashComfigHelp::FormatDollars(int cents) { return engine::Format("{0:n2}", cents / 100.0); }

bool CashComfigHelp::PaysCash() { return IsCash && LevelReward->Next == _level && LevelReward->IsMoney(); }

int CashComfigHelp::NextCashLevel() {
  const int64_t wins = int64_t{LevelReward->Next} - _level;  // wins needed until the next paid level
  if (!IsCash || IsRewardPending() || wins < 0) return 0;
  const int64_t level = LevelHelper::Instance()->GetHighestLevelUserWon() + 1 + wins;
  return level > HighestPlayableLevel() ? 0 : int(level);
}

// --- Start of the game ---

void CashComfigHelp::OnOrganic() { CompleteLogin(CashUserService::LoadCashUser(), false); }

// Called if the player came through an advertising campaign, and therefore earns money. If their account
// isn't stored, the game starts without cash mode.
void CashComfigHelp::OnNonOrganic() {
  const auto user = CashUserService::LoadCashUser();
  CompleteLogin(user, user.has_value());
  if (!user) return;
  _token = user->Token;
  LetServerManageLives(*user);
  ApplyAccount(*user);
  ResumeClaim();
  ApplyLevel();
}

void CashComfigHelp::LetServerManageLives(const UserEntity& user) {
  LifeStatusHelper& lives = *LifeStatusHelper::Instance();
  const int maximum = user.Strength_, secondsPerLife = user.Seconds_;
  engine::RunGuarded(context, [&] { lives.SetDefaultData(maximum, secondsPerLife); });
  ApplyLives(user.Strength, user.Seconds);
  AddLifesCountEachView = user.AdvStrength;
  ResidueViewLifeADCount = user.DailyADStrength;
  if (_isSubscribedToLives) return;  // the game has restarted after its data was wiped
  lives.LifeUsed.Subscribe([] { OnGonext(); });
  _isSubscribedToLives = true;
}

// Claims the reward for a win that the last run didn't claim. If the server offers another reward by now, it
// has already counted that win.
void CashComfigHelp::ResumeClaim() {
  const int unclaimedId = UnclaimedRewardId();
  if (unclaimedId <= 0 || unclaimedId != LevelReward->Id) return DeleteClaimRecord();
  const bool isDoubled = Stored(KeyDoubledCashReward) == unclaimedId;
  OnReward(isDoubled ? 2 : 1);
}

// Raises the player's progress to the number of levels that the reward server counts as won. League stages
// are subtracted from that number. Does nothing while a win still has to be stored or claimed. Ignores
// numbers beyond the game's last level, because the player would be stuck there.
void CashComfigHelp::ApplyLevel() {
  LevelHelper& levels = *LevelHelper::Instance();
  if (!IsCash || HasPendingWin() || UnclaimedRewardId() > 0) return;
  const int won = _level - 1 - Stored(KeyCashLeagueStages);
  if (won > levels.GetHighestLevelUserWon() && won <= HighestPlayableLevel())
    engine::RunGuarded(context, [&] { levels.SetLevelNo(won); });
}

// Sets the player's lives. If `secondsToNext` is negative, it is invalid, and the time until the next life
// doesn't change.
void CashComfigHelp::ApplyLives(int lives, int secondsToNext) {
  LifeStatusHelper& lifeStatus = *LifeStatusHelper::Instance();
  const int timeLeft = secondsToNext < 0 ? lifeStatus.CurrentLifeData().TimeLeft : secondsToNext;
  engine::RunGuarded(context, [&] { lifeStatus.UpdateFromRewardServer({lives, timeLeft}); });
}

void CashComfigHelp::ApplyLivesAndVideos(const StrengthEntity& reply) {
  ApplyLives(reply.Strength, reply.Seconds);
  ResidueViewLifeADCount = reply.DailyADStrength;
}

void CashComfigHelp::ApplyAccount(const UserEntity& user) {
  _level = user.Level;
  Cash = user.Usd;
  _withdrawalCount = user.GCount;
  // If a server restored from a backup has lost withdrawals, retries have to use its lower number.
  _withdrawalsBefore = std::min(*_withdrawalsBefore, user.GCount);
  LevelReward = user.NextReward();
  RewardChanged->Raise();
}

// --- Lives, called strength by the reward server ---

void CashComfigHelp::OnGonext() {
  const LifeData lives = LifeStatusHelper::Instance()->CurrentLifeData();
  _livesAfterStart = lives.LivesCount;
  _nextLifeAt = engine::Clock::Current().SecondsSinceStart() + lives.TimeLeft;
  ReportLevelStart();
}

// Returns the highest number of lives that the reward server can report after it has processed the start of
// the level. Includes lives regained since the start, and a life that is due in the next ten seconds. If the
// server reports more lives, the start has to be reported again.
int CashComfigHelp::ExpectedLivesAfterStart() {
  constexpr double tolerance = 10;
  const double sinceNextLife = engine::Clock::Current().SecondsSinceStart() + tolerance - _nextLifeAt;
  if (sinceNextLife < 0) return _livesAfterStart;
  return _livesAfterStart + 1 + int(sinceNextLife / LifeStatusHelper::Instance()->CurrentFillDuration());
}

bool CashComfigHelp::IsStartConfirmed() {
  const bool hasStartFailed = GonextStatus == ServiceGonextStatus::GonextFaild;
  return !IsStartPending() && !hasStartFailed && !IsRewardPending();
}

// Sends the request "gonext", for which the server takes a life.
void CashComfigHelp::ReportLevelStart() {
  GonextStatus = ServiceGonextStatus::OnGonext;
  CashServerService::Gonext(_token, LevelReward->Id, [](const StrengthEntity* reply) {
    LogResult("OnGonext", reply);
    GonextStatus = reply ? ServiceGonextStatus::GonextSuccess : ServiceGonextStatus::GonextFaild;
    if (reply)
      ApplyLives(reply->Strength, reply->Seconds);
    else
      RetryNetDialog::Open(NetErrorType::GonextFaild);
  });
}

void CashComfigHelp::OnQueryStrength() {
  CashServerService::QueryStrength(_token, [](const StrengthEntity* reply) {
    LogResult("OnQueryStrength", reply);
    if (reply) ApplyLivesAndVideos(*reply);
  });
}

void CashComfigHelp::OnAddStrengthByAd() {
  _videosLeftBefore = *ResidueViewLifeADCount;
  ReportWatchedVideo();
}

void CashComfigHelp::ReportWatchedVideo() {
  CashServerService::StrengthAdv(_token, _videosLeftBefore, [](const StrengthEntity* reply) {
    LogResult("OnStrengthAdv", reply);
    if (reply)
      ApplyLivesAndVideos(*reply);
    else
      RetryNetDialog::Open(NetErrorType::AddStrengthByAdFaild);
  });
}

// --- Money ---

void CashComfigHelp::OnReward(int multiple, std::function<void()> onPaid) {
  if (onPaid) _onPaid = std::move(onPaid);
  if (IsRewardPending()) return;
  RewardStatus = ServiceRewardStatus::OnReward;
  _claimedMultiple = multiple;
  // If the game ends before the claim is confirmed, the next run repeats it (ResumeClaim). The win itself is
  // already recorded, but not that the player has watched the video.
  const bool isDoubled = multiple == 2;
  if (isDoubled) engine::RunGuarded(context, [] { Store(KeyDoubledCashReward, LevelReward->Id); });
  // If the id is unknown, Retry first requests it from the server.
  if (LevelReward->Id == 0) return Retry(NetErrorType::RewardFaild);
  StartTask(Claim(), LifeTime::App);
}

engine::Routine CashComfigHelp::Claim() {
  co_await engine::Until([] { return !IsStartPending(); });
  CashServerService::Reward(_token, LevelReward->Id, _claimedMultiple, [](const RewardEntity* next) {
    LogResult("OnReward", next);
    if (next)
      OnRewardSuccess(*next);
    else
      RetryNetDialog::Open(NetErrorType::RewardFaild);
  });
}

// Called when a reward has been claimed. The response contains only the next reward, so the new balance is
// calculated here. If the next reward can't be right, for example because the server was restored from a
// backup, reloads the account from the server.
void CashComfigHelp::OnRewardSuccess(const RewardEntity& next) {
  const bool isNew = LevelReward->Id != _lastClaimedId;
  if (isNew) {
    ++*_level;
    *Cash += PaidAmount(LevelReward, _claimedMultiple);
  }
  _lastClaimedId = LevelReward->Id;
  DeleteClaimRecord();
  LevelReward = next;
  EndClaim();
  const bool isAlreadyClaimed = next.Id == _lastClaimedId;
  const bool isForEarlierLevel = next.Next > 0 && next.Next < _level;
  if (isAlreadyClaimed || isForEarlierLevel) RequestAccount();
}

// Called when the next reward has been set, because the listeners show it.
void CashComfigHelp::EndClaim() {
  RewardStatus = ServiceRewardStatus::RewardSuccess;
  RewardChanged->Raise();
  const std::function<void()> onPaid = std::exchange(*_onPaid, nullptr);
  if (onPaid) onPaid();
}

void CashComfigHelp::OnWithdraw(const std::string& account) {
  _withdrawAccount = account;
  _withdrawalsBefore = *_withdrawalCount;
  SendWithdrawal();
}

void CashComfigHelp::SendWithdrawal() {
  CashServerService::Withdraw(_token, _withdrawAccount, _withdrawalsBefore, [](const WithdrawEntity* reply) {
    LogResult("OnWithdraw", reply);
    if (reply && reply->GCount >= _withdrawalsBefore) return OnWithdrawSuccess(*reply);
    if (reply) RequestAccount();  // a server restored from a backup may have lost withdrawals
    RetryNetDialog::Open(NetErrorType::WithdrawFaild);
  });
}

// Called when the server has responded to a withdrawal. It may have rejected the request: the number of
// withdrawals then hasn't grown.
void CashComfigHelp::OnWithdrawSuccess(const WithdrawEntity& reply) {
  Cash = reply.Usd;
  _withdrawalCount = reply.GCount;
  const bool isAccepted = reply.GCount != _withdrawalsBefore;
  if (isAccepted)
    DialogManager::Instance()->ShowDialog("PayPalResultDialog");
  else
    ToastManager::ShowTerm(reply.Usd < WithDrawMoney ? "WalletExplainNotEnough" : "Error_TryAgain");
}

// --- Adverts ---

void CashComfigHelp::OnQueryAdInterCount() {
  if (!_token->empty()) CashServerService::QueryAdInterCount(_token);
}

void CashComfigHelp::OnAddCoinsByAd() {
  InventoryHelper::Instance()->AddItemAmount(InventoryItemType::Coins, AddCoinsCountEachView, true);
}

// --- Retries ---

void CashComfigHelp::Retry(NetErrorType type) {
  if (type == NetErrorType::AddStrengthByAdFaild) ReportWatchedVideo();
  if (type == NetErrorType::WithdrawFaild) SendWithdrawal();
  if (type != NetErrorType::GonextFaild && type != NetErrorType::RewardFaild) return;
  _pendingRetries->insert(type);
  RequestAccount();
}

// Reads the account from the server, then continues the retries that have waited for it.
void CashComfigHelp::RequestAccount() {
  CashServerService::Login(_token, [](const UserEntity* user) {
    if (user && !IsRewardPending()) ApplyAccount(*user);  // a pending claim still needs the old reward
    const std::set<NetErrorType> retries = std::exchange(*_pendingRetries, {});
    for (const NetErrorType failed : retries) {
      if (!user)
        RetryNetDialog::Open(failed);
      else if (failed == NetErrorType::GonextFaild)
        RetryStart(*user);
      else
        RetryClaim(*user);
    }
  });
}

// Reports the start of the level again, unless the number of lives shows that the server has processed it.
void CashComfigHelp::RetryStart(const UserEntity& user) {
  if (user.Strength > ExpectedLivesAfterStart()) return ReportLevelStart();
  ApplyLives(user.Strength, user.Seconds);
  GonextStatus = ServiceGonextStatus::GonextSuccess;
}

// Sends the claim again, unless the account shows that the server has already counted the win: the next
// level and its reward have then changed.
void CashComfigHelp::RetryClaim(const UserEntity& user) {
  const bool isSameLevel = user.Level == _level;
  const bool isCounted = !isSameLevel && user.LId != LevelReward->Id;
  if (isCounted) {
    DeleteClaimRecord();
    ApplyAccount(user);
    return EndClaim();
  }
  if (isSameLevel) ApplyAccount(user);  // the reward id in the first claim may have been wrong
  StartTask(Claim(), LifeTime::App);
}

}  // namespace game
