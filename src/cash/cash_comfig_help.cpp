#include "cash/cash_comfig_help.h"

#include <algorithm>
#include <utility>

#include "adverts/ad_mediation_agent.h"
#include "board/booster_tap_listener.h"
#include "board/level.h"
#include "board/level_builder.h"
#include "board/level_outcome.h"
#include "board/tap_listener.h"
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
constexpr int MoneyReward = 2;  // type of the rewards that pay money

int Stored(const StoredKey& key) {
  return NumberOrZero(SimpleDbPropertyDao::Instance()->FindValueByKey(key));
}

void Store(const StoredKey& key, int number) {
  SimpleDbPropertyDao::Instance()->UpdateOrCreateValueByKey(key, std::to_string(number));
}

// Blocks the board until the reward server has confirmed the start of this attempt and the last win. The
// loading screen only waits for the response: if the request fails, a dialog over the board offers to retry.
engine::Routine WaitForStartConfirmation() {
  const engine::Hold taps = TapListener::Instance()->IncreaseBlockRequests();
  const engine::Hold boosters = BoosterTapListener::Instance()->IncreaseBlockRequests();
  engine::Hold loadingScreen = LevelBuilder::Instance()->IncreaseBlockStart();
  co_await engine::Until([] { return CashComfigHelp::GonextStatus != ServiceGonextStatus::OnGonext; });
  loadingScreen.Release();
  co_await engine::Until(CashComfigHelp::IsStartConfirmed);
}

// Called for every attempt, including retries of the same level.
const LevelListener startListener{LevelStep::ConfirmStart, [](const LevelOutcome&) {
                                    Level* level = LevelBuilder::ActiveLevel();
                                    if (level && !CashComfigHelp::IsStartConfirmed())
                                      level->StartRoutine(WaitForStartConfirmation());
                                  }};

// Records the claim as soon as the last goal is met, so that the reward isn't lost if the game ends before
// the claim is sent.
const LevelListener claimRecorder{LevelStep::SavePendingWin, [](const LevelOutcome& outcome) {
                                    if (!CashComfigHelp::IsCash || outcome.IsTest) return;
                                    Store(KeyPendingCashClaim, CashComfigHelp::LevelReward->Id);
                                    if (outcome.IsLeague())
                                      Store(KeyCashLeagueStages, Stored(KeyCashLeagueStages) + 1);
                                  }};

int UnclaimedRewardId() { return Stored(KeyPendingCashClaim); }

// Deletes the record of the claim. If the disk is full, the record stays, which is harmless: the server
// doesn't pay twice, and the next win overwrites it.
void ClearClaim() {
  engine::RunGuarded(context, [] {
    for (const StoredKey key : {KeyPendingCashClaim, KeyDoubledCashReward})
      SimpleDbPropertyDao::Instance()->DeleteByKey(key);
  });
}

void LogResult(const char* request, const void* reply) {
  LogManager::Debug(LogTags::BaseModule, "Cash : {0}{1}", request, reply ? "Success" : "Failed");
}

}  // namespace

std::string CashComfigHelp::FormatDollars(int cents) { return engine::Format("{0:n2}", cents / 100.0); }

bool CashComfigHelp::PaysCash() {
  return IsCash && LevelReward->Next == _level && LevelReward->Type == MoneyReward;
}

int CashComfigHelp::NextCashLevel() {
  const int64_t wins = int64_t{LevelReward->Next} - _level;  // wins needed until the next paid level
  if (!IsCash || IsRewardPending() || wins < 0) return 0;
  const int64_t level = LevelHelper::Instance()->GetHighestLevelUserWon() + 1 + wins;
  return level > HighestPlayableLevel() ? 0 : int(level);
}

// --- Start of the game ---

void CashComfigHelp::OnOrganic() {
  if (const auto user = CashUserService::LoadCashUser()) AdMediationAgent::SetUserId(user->TokenPrefix);
  IsCash = false;
  LoginStatus = ServiceLoginStatus::Complete;
  RegisterStatus = ServiceRegisterStatus::Complete;
}

void CashComfigHelp::OnNonOrganic() {
  const auto user = CashUserService::LoadCashUser();
  if (!user) return OnOrganic();
  OnOrganic();
  IsCash = true;
  _token = user->Token;
  LifeStatusHelper& lives = *LifeStatusHelper::Instance();
  engine::RunGuarded(context, [&] { lives.SetDefaultData(user->Strength_, user->Seconds_); });
  ApplyLives(user->Strength, user->Seconds);
  if (!std::exchange(*_isSubscribed, true)) lives.LifeUsed.Subscribe([] { OnGonext(); });
  AddLifesCountEachView = user->AdvStrength;
  ResidueViewLifeADCount = user->DailyADStrength;
  ApplyAccount(*user);
  if (const int unclaimed = UnclaimedRewardId(); unclaimed > 0 && unclaimed == user->LId)
    return OnReward(Stored(KeyDoubledCashReward) == unclaimed ? 2 : 1);
  ClearClaim();
  ApplyLevel();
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

void CashComfigHelp::ApplyAccount(const UserEntity& user) {
  _level = user.Level;
  Cash = user.Usd;
  _withdrawalCount = user.GCount;
  _withdrawalsBefore = std::min(*_withdrawalsBefore, user.GCount);
  LevelReward = RewardEntity{user.LId, user.LType, user.LAmount, user.LMultiple, user.LNext};
  RewardChanged->Raise();
}

// --- Lives ---

void CashComfigHelp::OnGonext() {
  const LifeData lives = LifeStatusHelper::Instance()->CurrentLifeData();
  _livesAfterStart = lives.LivesCount;
  _nextLifeAfterStart = engine::Clock::Current().SecondsSinceStart() + lives.TimeLeft;
  ReportLevelStart();
}

// Returns the highest number of lives that the reward server can report after it has processed the start of
// the level. Includes lives regained since the start, and a life that is due in the next ten seconds. If the
// server reports more lives, the start has to be reported again.
int CashComfigHelp::ExpectedLivesAfterStart() {
  const double late = engine::Clock::Current().SecondsSinceStart() + 10 - _nextLifeAfterStart;
  return _livesAfterStart +
         (late < 0 ? 0 : 1 + int(late / LifeStatusHelper::Instance()->CurrentFillDuration()));
}

bool CashComfigHelp::IsStartConfirmed() {
  return GonextStatus != ServiceGonextStatus::OnGonext && GonextStatus != ServiceGonextStatus::GonextFaild &&
         !IsRewardPending();
}

void CashComfigHelp::ReportLevelStart() {
  GonextStatus = ServiceGonextStatus::OnGonext;
  CashServerService::Gonext(_token, LevelReward->Id, [](const StrengthEntity* reply) {
    LogResult("OnGonext", reply);
    GonextStatus = reply ? ServiceGonextStatus::GonextSuccess : ServiceGonextStatus::GonextFaild;
    if (!reply) return RetryNetDialog::Open(NetErrorType::GonextFaild);
    ApplyLives(reply->Strength, reply->Seconds);
  });
}

void CashComfigHelp::OnQueryStrength() {
  CashServerService::QueryStrength(_token, [](const StrengthEntity* reply) {
    LogResult("OnQueryStrength", reply);
    if (!reply) return;
    ApplyLives(reply->Strength, reply->Seconds);
    ResidueViewLifeADCount = reply->DailyADStrength;
  });
}

void CashComfigHelp::OnAddStrengthByAd() {
  _videosLeftBefore = *ResidueViewLifeADCount;
  ReportWatchedVideo();
}

void CashComfigHelp::ReportWatchedVideo() {
  CashServerService::StrengthAdv(_token, _videosLeftBefore, [](const StrengthEntity* reply) {
    LogResult("OnStrengthAdv", reply);
    if (!reply) return RetryNetDialog::Open(NetErrorType::AddStrengthByAdFaild);
    ApplyLives(reply->Strength, reply->Seconds);
    ResidueViewLifeADCount = reply->DailyADStrength;
  });
}

// --- Money ---

void CashComfigHelp::OnReward(int multiple, std::function<void()> onPaid) {
  if (onPaid) _onPaid = std::move(onPaid);
  if (IsRewardPending()) return;
  RewardStatus = ServiceRewardStatus::OnReward;
  _currentMultiple = multiple;
  if (multiple == 2) engine::RunGuarded(context, [] { Store(KeyDoubledCashReward, LevelReward->Id); });
  if (LevelReward->Id == 0) return Retry(NetErrorType::RewardFaild);  // reads the id from the account
  StartTask(Claim(), LifeTime::App);
}

engine::Routine CashComfigHelp::Claim() {
  co_await engine::Until([] { return GonextStatus != ServiceGonextStatus::OnGonext; });
  CashServerService::Reward(_token, LevelReward->Id, _currentMultiple, [](const RewardEntity* next) {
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
  const RewardEntity& won = *LevelReward;
  const bool isNew = std::exchange(*_lastClaimedId, won.Id) != won.Id,
             isPaid = isNew && won.Type == MoneyReward;
  if (isNew) ++*_level;
  ClearClaim();
  if (isPaid && won.Multiple == 2) *Cash += won.Amount * _currentMultiple;
  if (isPaid && won.Multiple == 1) *Cash += won.Amount;
  LevelReward = next;
  EndClaim();
  if (next.Id == _lastClaimedId || (next.Next > 0 && next.Next < _level)) RequestAccount();
}

void CashComfigHelp::EndClaim() {
  RewardStatus = ServiceRewardStatus::RewardSuccess;
  RewardChanged->Raise();
  if (const auto onPaid = std::exchange(*_onPaid, nullptr)) onPaid();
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

// Shows whether the withdrawal was accepted. If the server's number of withdrawals hasn't grown, the server
// has rejected the request.
void CashComfigHelp::OnWithdrawSuccess(const WithdrawEntity& reply) {
  Cash = reply.Usd;
  _withdrawalCount = reply.GCount;
  if (reply.GCount != _withdrawalsBefore)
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

void CashComfigHelp::RequestAccount() {
  CashServerService::Login(_token, [](const UserEntity* user) {
    if (user && !IsRewardPending()) ApplyAccount(*user);
    for (const NetErrorType failed : std::exchange(*_pendingRetries, {})) {
      if (!user)
        RetryNetDialog::Open(failed);
      else if (failed == NetErrorType::GonextFaild)
        RetryStart(*user);
      else
        RetryClaim(*user);
    }
  });
}

void CashComfigHelp::RetryStart(const UserEntity& user) {
  if (user.Strength > ExpectedLivesAfterStart()) return ReportLevelStart();
  ApplyLives(user.Strength, user.Seconds);
  GonextStatus = ServiceGonextStatus::GonextSuccess;
}

// Sends the claim again, unless the account shows that the server has already counted the win. Takes the
// reward id from the account, in case the one in the first claim was wrong.
void CashComfigHelp::RetryClaim(const UserEntity& user) {
  if (user.Level == _level) ApplyAccount(user);
  if (user.LId == LevelReward->Id) {
    StartTask(Claim(), LifeTime::App);
    return;
  }
  ClearClaim();
  ApplyAccount(user);
  EndClaim();
}

}  // namespace game
