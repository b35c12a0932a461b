#include "cash/cash_comfig_help.h"

#include <algorithm>
#include <utility>

#include "adverts/ad_mediation_agent.h"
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
#include "shell/constants.h"
#include "shell/log_manager.h"
#include "shell/task.h"
#include "ui/dialog_manager.h"
#include "ui/toast_manager.h"

namespace game {
namespace {

constexpr const char* edge = "CashComfigHelp";
constexpr int Money = 2;  // a type of reward

int Stored(const StoredKey& key) {
  return StoredNumber(SimpleDbPropertyDao::Instance()->FindValueByKey(key));
}

void Store(const StoredKey& key, int number) {
  SimpleDbPropertyDao::Instance()->UpdateOrCreateValueByKey(key, std::to_string(number));
}

// From the last goal on, the reward is due, whenever the game ends.
const LevelListener noting{LevelStep::KeepWin, [](const LevelOutcome& outcome) {
                             if (!CashComfigHelp::IsCash || outcome.IsTest) return;
                             Store(KeyCashClaim, CashComfigHelp::LevelReward->Id);
                             if (outcome.IsLeague()) Store(KeyCashStages, Stored(KeyCashStages) + 1);
                           }};

int UnclaimedReward() { return Stored(KeyCashClaim); }

// On a full disk it stays: the server doesn't pay it again, and the next win takes its place.
void ForgetClaim() {
  engine::Guarded(edge, [] {
    for (const StoredKey key : {KeyCashClaim, KeyCashDoubled})
      SimpleDbPropertyDao::Instance()->DeleteByKey(key);
  });
}

void Note(const char* request, const void* reply) {
  LogManager::Debug(LogTags::BaseModule, "Cash : {0}{1}", request, reply ? "Success" : "Failed");
}

}  // namespace

std::string CashComfigHelp::Dollars(int cents) { return engine::Format("{0:n2}", cents / 100.0); }

bool CashComfigHelp::BringsCash() {
  return IsCash && LevelReward->Next == _level && LevelReward->Type == Money;
}

int CashComfigHelp::NextCashLevel() {
  const int64_t wins = int64_t{LevelReward->Next} - _level;  // that it still takes
  if (!IsCash || IsRewardPending() || wins < 0) return 0;
  const int64_t level = LevelHelper::Instance()->GetHighestLevelUserWon() + 1 + wins;
  return level > Constants::HighestLevel() ? 0 : int(level);
}

// --- The decision ---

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
  engine::Guarded(edge, [&] { lives.SetDefaultData(user->Strength_, user->Seconds_); });
  ApplyLives(user->Strength, user->Seconds);
  if (!std::exchange(*_hearsOfLives, true)) lives.LifeUsed.Subscribe([] { OnGonext(); });
  AddLifesCountEachView = user->AdvStrength;
  ResidueViewLifeADCount = user->DailyADStrength;
  ApplyReward(*user);
  if (const int unclaimed = UnclaimedReward(); unclaimed > 0 && unclaimed == user->LId)
    return OnReward(Stored(KeyCashDoubled) == unclaimed ? 2 : 1);
  ForgetClaim();
  MatchLevel();
}

// Not before both sides know of the last win. A level that doesn't exist was mistyped: who jumped to the last
// one would stay there for good.
void CashComfigHelp::MatchLevel() {
  LevelHelper& levels = *LevelHelper::Instance();
  if (!IsCash || HasKeptWin() || UnclaimedReward() > 0) return;
  const int won = _level - 1 - Stored(KeyCashStages);
  if (won > levels.GetHighestLevelUserWon() && won <= Constants::HighestLevel())
    engine::Guarded(edge, [&] { levels.SetLevelNo(won); });
}

// A time below 0 can't be meant: the next life comes when it was expected.
void CashComfigHelp::ApplyLives(int lives, int secondsToNext) {
  LifeStatusHelper& known = *LifeStatusHelper::Instance();
  const int timeLeft = secondsToNext < 0 ? known.CurrentLifeData().TimeLeft : secondsToNext;
  engine::Guarded(edge, [&] { known.UpdateFromRewardServer({lives, timeLeft}); });
}

void CashComfigHelp::ApplyReward(const UserEntity& user) {
  _level = user.Level;
  Cash = user.Usd;
  _alreadyRewardCount = user.GCount;
  _withdrawalsBefore = std::min(*_withdrawalsBefore, user.GCount);
  LevelReward = RewardEntity{user.LId, user.LType, user.LAmount, user.LMultiple, user.LNext};
  RewardChanged->Raise();
}

// --- Lives ---

void CashComfigHelp::OnGonext() {
  const LifeData lives = LifeStatusHelper::Instance()->CurrentLifeData();
  _livesAfterStart = lives.LivesCount;
  _nextLife = engine::Clock::Current().SinceStart() + lives.TimeLeft;
  SendStart();
}

// Lives come back while the player waits. One that is about to counts already: rather a free level than two
// lives for one.
int CashComfigHelp::LivesIfStarted() {
  const double late = engine::Clock::Current().SinceStart() + 10 - _nextLife;
  return _livesAfterStart +
         (late < 0 ? 0 : 1 + int(late / LifeStatusHelper::Instance()->CurrentFillDuration()));
}

bool CashComfigHelp::IsStartAgreed() {
  return GonextStatus != ServiceGonextStatus::OnGonext && GonextStatus != ServiceGonextStatus::GonextFaild &&
         !IsRewardPending();
}

void CashComfigHelp::SendStart() {
  GonextStatus = ServiceGonextStatus::OnGonext;
  CashServerService::Gonext(_token, LevelReward->Id, [](const StrengthEntity* reply) {
    Note("OnGonext", reply);
    GonextStatus = reply ? ServiceGonextStatus::GonextSuccess : ServiceGonextStatus::GonextFaild;
    if (!reply) return RetryNetDialog::Open(NetErrorType::GonextFaild);
    ApplyLives(reply->Strength, reply->Seconds);
  });
}

void CashComfigHelp::OnQueryStrength() {
  CashServerService::QueryStrength(_token, [](const StrengthEntity* reply) {
    Note("OnQueryStrength", reply);
    if (!reply) return;
    ApplyLives(reply->Strength, reply->Seconds);
    ResidueViewLifeADCount = reply->DailyADStrength;
  });
}

void CashComfigHelp::OnAddStrengthByAd() {
  _videosBefore = *ResidueViewLifeADCount;
  SendVideo();
}

void CashComfigHelp::SendVideo() {
  CashServerService::StrengthAdv(_token, _videosBefore, [](const StrengthEntity* reply) {
    Note("OnStrengthAdv", reply);
    if (!reply) return RetryNetDialog::Open(NetErrorType::AddStrengthByAdFaild);
    ApplyLives(reply->Strength, reply->Seconds);
    ResidueViewLifeADCount = reply->DailyADStrength;
  });
}

// --- Money ---

void CashComfigHelp::OnReward(int multiple, std::function<void()> paid) {
  if (paid) _paid = std::move(paid);
  if (IsRewardPending()) return;
  RewardStatus = ServiceRewardStatus::OnReward;
  _currentMultiple = multiple;
  if (multiple == 2) engine::Guarded(edge, [] { Store(KeyCashDoubled, LevelReward->Id); });
  if (LevelReward->Id == 0) return Retry(NetErrorType::RewardFaild);  // the account tells which one it is
  StartTask(Claim(), LifeTime::App);
}

engine::Routine CashComfigHelp::Claim() {
  co_await engine::Until([] { return GonextStatus != ServiceGonextStatus::OnGonext; });
  CashServerService::Reward(_token, LevelReward->Id, _currentMultiple, [](const RewardEntity* next) {
    Note("OnReward", next);
    next ? OnRewardSuccess(*next) : RetryNetDialog::Open(NetErrorType::RewardFaild);
  });
}

// The answer tells the next reward, but not the balance. When it offers the same one again, or one for a
// level that was claimed (the server was put back to a backup), only the account tells what comes next.
void CashComfigHelp::OnRewardSuccess(const RewardEntity& next) {
  const RewardEntity& won = *LevelReward;
  const bool isNew = std::exchange(*_claimed, won.Id) != won.Id, counts = isNew && won.Type == Money;
  if (isNew) ++*_level;
  ForgetClaim();
  if (counts && won.Multiple == 2) *Cash += won.Amount * _currentMultiple;
  if (counts && won.Multiple == 1) *Cash += won.Amount;
  LevelReward = next;
  EndClaim();
  if (next.Id == _claimed || (next.Next > 0 && next.Next < _level)) ReadAccount();
}

void CashComfigHelp::EndClaim() {
  RewardStatus = ServiceRewardStatus::RewardSuccess;
  RewardChanged->Raise();
  if (const auto paid = std::exchange(*_paid, nullptr)) paid();
}

void CashComfigHelp::OnWithdraw(const std::string& account) {
  _withdrawAccount = account;
  _withdrawalsBefore = *_alreadyRewardCount;
  SendWithdrawal();
}

void CashComfigHelp::SendWithdrawal() {
  CashServerService::Withdraw(_token, _withdrawAccount, _withdrawalsBefore, [](const WithdrawEntity* reply) {
    Note("OnWithdraw", reply);
    if (reply && reply->GCount >= _withdrawalsBefore) return OnWithdrawSuccess(*reply);
    if (reply) ReadAccount();  // the server may have been put back to a backup, and count fewer of them
    RetryNetDialog::Open(NetErrorType::WithdrawFaild);
  });
}

// The server counts one more withdrawal, or has refused it.
void CashComfigHelp::OnWithdrawSuccess(const WithdrawEntity& reply) {
  Cash = reply.Usd;
  _alreadyRewardCount = reply.GCount;
  if (reply.GCount != _withdrawalsBefore)
    DialogManager::Instance()->ShowDialog("PayPalResultDialog");
  else
    ToastManager::Say(reply.Usd < WithDrawMoney ? "WalletExplainNotEnough" : "Error_TryAgain");
}

// --- Adverts ---

void CashComfigHelp::OnQueryAdInterCount() {
  if (!_token->empty()) CashServerService::QueryAdInterCount(_token);
}

void CashComfigHelp::OnAddCoinsByAd() {
  InventoryHelper::Instance()->AddItemAmount(InventoryItemType::Coins, AddCoinsCountEachView, true);
}

// --- Once more ---

void CashComfigHelp::Retry(NetErrorType type) {
  if (type == NetErrorType::AddStrengthByAdFaild) SendVideo();
  if (type == NetErrorType::WithdrawFaild) SendWithdrawal();
  if (type != NetErrorType::GonextFaild && type != NetErrorType::RewardFaild) return;
  _inDoubt->insert(type);
  ReadAccount();
}

void CashComfigHelp::ReadAccount() {
  CashServerService::Login(_token, [](const UserEntity* user) {
    if (user && !IsRewardPending()) ApplyReward(*user);
    for (const NetErrorType doubtful : std::exchange(*_inDoubt, {})) {
      if (!user)
        RetryNetDialog::Open(doubtful);
      else
        doubtful == NetErrorType::GonextFaild ? RepeatStart(*user) : RepeatClaim(*user);
    }
  });
}

void CashComfigHelp::RepeatStart(const UserEntity& user) {
  if (user.Strength > LivesIfStarted()) return SendStart();
  ApplyLives(user.Strength, user.Seconds);
  GonextStatus = ServiceGonextStatus::GonextSuccess;
}

// A server that still waits for the same level hasn't counted the win, whichever reward was claimed: its
// number may have been mistyped, or have changed.
void CashComfigHelp::RepeatClaim(const UserEntity& user) {
  if (user.Level == _level) ApplyReward(user);
  if (user.LId == LevelReward->Id) {
    StartTask(Claim(), LifeTime::App);
    return;
  }
  ForgetClaim();
  ApplyReward(user);
  EndClaim();
}

}  // namespace game
