#include "backend/sync_full_command.h"

#include <algorithm>

#include "backend/backend_caller.h"
#include "backend/command_manager.h"
#include "backend/progress_commands.h"
#include "backend/server_value.h"
#include "backend/session_commands.h"
#include "data/chest_helper.h"
#include "data/database_manager.h"
#include "data/fast_properties_helper.h"
#include "data/inventory_helper.h"
#include "data/inventory_item_type.h"
#include "data/keys.h"
#include "data/level_helper.h"
#include "data/life_status_helper.h"
#include "data/paid_goods.h"
#include "data/transaction.h"
#include "data/user_id_helper.h"
#include "engine/clock.h"
#include "engine/guard.h"
#include "league/champions_league_helper.h"
#include "league/cl_commands.h"
#include "shell/constants.h"
#include "shell/log_manager.h"
#include "shell/task.h"
#include "shell/tessary_date_time.h"
#include "wire/session_messages.h"

namespace game {
namespace {

bool WasSent(const std::vector<LevelEntity>& sent, const LevelEntity& level) {
  return std::any_of(sent.begin(), sent.end(), [&](const LevelEntity& one) {
    return one.LevelNo == level.LevelNo && one.Score >= level.Score && one.Stars >= level.Stars;
  });
}

// Updates this device's copy of the server's counter, in case a response was lost. The server accepts a
// device that is one number behind, but considers one that is two behind out of date. So a synchronisation
// must not start while this device is one number behind, as its own response could get lost, too.
class CatchUpCommand : public CommandOf<wire::MessageTypes::PING_MSG, NoBody, wire::PingResponseMessage> {
 public:
  using Completion = Callback<bool /*success*/, Standing, int /*the server's number*/>;
  explicit CatchUpCommand(Completion onEnd, int tries = 1) : _onEnd(std::move(onEnd)), _tries(tries) {}

 private:
  // A lower number may come from a replica that lags behind, so it is trusted only after several tries.
  void PerformSuccessOperation(Reply& reply) override {
    const Standing standing = ServerCounter::Judge(reply.lastDeviceId, reply.syncId);
    if (standing == Standing::Ahead && _tries < mostTries) {
      CommandList again;
      again.Add<CatchUpCommand>(_onEnd, _tries + 1);
      return BackendCaller::SendLater(std::move(again), ServerCounter::SecondsToCatchUp);
    }
    if (standing == Standing::Newest) ServerCounter::CatchUp(reply.syncId);
    _onEnd(true, standing, reply.syncId);
  }
  void FailedAndNoReply(bool) override { _onEnd(false, Standing::Newest, 0); }

  static constexpr int mostTries = 4;
  Completion _onEnd;
  int _tries;
};

constexpr int mostLevels = 1'000'000;

// Returns the highest level; its number is 0 if there is none.
wire::UserLevelProgressMetaData HighestLevel(const wire::SyncFullResponseMessage& reply) {
  wire::UserLevelProgressMetaData highest;
  for (const auto& level : reply.levelProgress)
    if (level.levelNo > highest.levelNo) highest = level;
  return highest;
}

// Adds the balances of a new player, in case the server has none for this account.
void AddFirstBalances(wire::InventoryMetaData& balances) {
  const InventoryHelper& inventory = *InventoryHelper::Instance();
  balances.coins += inventory.DefaultUserCoins;
  balances.life = inventory.DefaultUserLife;
}

// Requests the state of the champions league, as the new levels decide whether the player can take part.
void AskForLeague() {
  LogManager::Debug(LogTags::ChampionsLeague,
                    "SyncLevelCommand and CheckStatusCommand called after SyncFullCommand.");
  CommandList commands;
  commands.Add<CLSyncLevelCommand>();
  ChampionsLeagueHelper::CheckStatus(commands);
  BackendCaller::Send(std::move(commands));
}

}  // namespace

bool SyncFullCommand::IsItReallyNeeded() {
  return LevelHelper::Instance()->AreThereUnSyncedLevelsCount() ||
         InventoryHelper::Instance()->AreThereUnsyncedItems() ||
         !ChestHelper::Instance()->IsTavoChestSynced();
}

// If the account's progress is missing, this device hasn't sent any yet, so no response can have been lost.
void SyncFullCommand::Synchronise(Completion onComplete, bool always) {
  if (UserIdHelper::Instance()->IsProgressMissing()) return BackendCaller::Send<SyncFullCommand>(onComplete);
  BackendCaller::Send<CatchUpCommand>([=](bool isReached, Standing standing, int number) {
    if (!isReached || (!always && standing != Standing::Ahead)) return onComplete(isReached, isReached);
    CommandList all;
    all.Add<SyncFullCommand>(onComplete, standing, standing == Standing::Ahead ? 0 : number);
    BackendCaller::SendNext(std::move(all));
  });
}

void SyncFullCommand::MarkAllUntold() {
  InventoryHelper& inventory = *InventoryHelper::Instance();
  LevelHelper::Instance()->MarkLevelsUnsynced();
  inventory.SetItemAmount(InventoryItemType::Coins, inventory.GetItemAmount(InventoryItemType::Coins), true,
                          false);
  if (const int lives = inventory.GetItemAmount(InventoryItemType::UnlimitedLife); lives > 0)
    inventory.SetItemAmount(InventoryItemType::UnlimitedLife, lives, true, false);
  ServerValue::UnconfirmAll();
}

bool SyncFullCommand::IsStep(const Command& command) {
  return dynamic_cast<const SyncFullCommand*>(&command) || dynamic_cast<const CatchUpCommand*>(&command);
}

void SyncFullCommand::TellAll(Callback<bool> onEnd, bool always) {
  const bool isLacking = IsItReallyNeeded() || UserIdHelper::Instance()->IsProgressMissing();
  if (!isLacking && !always && !CommandManager::IsSettling()) return onEnd(true);
  const auto onExchanged = [onEnd](bool success, bool) {
    success ? void(StartTask(TellRest(onEnd), LifeTime::App)) : onEnd(false);
  };
  Synchronise(onExchanged, isLacking);
}

// Sends changes made during the synchronisation, and waits up to ten seconds until the server has confirmed
// them.
engine::Routine SyncFullCommand::TellRest(Callback<bool> onEnd) {
  if (IsItReallyNeeded()) {
    CommandList rest;
    ServerValue::AddUnconfirmed(rest);
    rest.Add<SyncLevelCommand>();
    rest.Add<SyncInventoryCommand>();
    BackendCaller::Send(std::move(rest));
  }
  for (int i = 0; i < 100 && IsItReallyNeeded(); ++i) co_await engine::Seconds(0.1f);
  onEnd(!IsItReallyNeeded());
}

void SyncFullCommand::FetchAccount(Callback<bool> onEnd) {
  Synchronise([onEnd, asked = UserIdHelper::Instance()->UserId](bool success, bool) {
    const int64_t userId = UserIdHelper::Instance()->UserId;
    if (!success && userId != 0 && userId != asked) return FetchAccount([onEnd](bool) { onEnd(false); });
    onEnd(userId == asked);
    if (!success) BackendCaller::Send<PingCommand>();
  });
}

// The server keeps the progress with the higher level, including its balances. If this device lacks the
// server's balances, it sends no levels, so that its own progress isn't chosen and the server's balances
// aren't lost.
void SyncFullCommand::Fill(Message& message) {
  const bool isMissing = UserIdHelper::Instance()->IsProgressMissing();
  if (_standing == Standing::Ahead) MarkAllUntold();
  _sent = BalancesHere();
  _sentPaidGoods = SimpleSyncPropertiesDAO::Instance()->Send(KeyPaidGoods);
  if (!isMissing && _standing != Standing::Outdone) {
    _sentLevels = LevelHelper::Instance()->GetUnSyncedLevels();
    KeepSentBalances(_sent);
  }
  message.levelProgress = LevelProgress(_sentLevels);
  message.inventory = CreateInventoryMetaData();
  if (isMissing) AddFirstBalances(*message.inventory);
  message.chests.emplace().tavoChest = ChestHelper::Instance()->GetCurrentTavoChestLevel();
  if (!ChampionsLeagueHelper::IsInChampionsLeague()) return;
  message.clId = ChampionsLeagueHelper::LeagueId();
  message.clLevel = ChampionsLeagueHelper::CurrentStage();
}

// If the server has processed the request, it considers this device up to date and its balances correct. If
// the account's progress hasn't arrived here yet, that is wrong. With a new device id, the server requests
// another synchronisation.
void SyncFullCommand::FailedAndNoReply(bool mayHaveArrived) {
  UserIdHelper& player = *UserIdHelper::Instance();
  if (mayHaveArrived && player.IsProgressMissing())
    engine::Guarded("SyncFullCommand", [&] { player.InitDeviceId(); });
  _onComplete(false, false);
}

// Returns the balances of this device that the server's response already takes into account; none if the
// server has lost them.
std::optional<wire::InventoryMetaData> SyncFullCommand::Agreed(const Reply& reply, bool isPutBack) const {
  if (reply.clientChosen == 1) return _sent;
  if (isPutBack) return {};
  if (UserIdHelper::Instance()->IsProgressMissing()) return wire::InventoryMetaData{.life = _sent.life};
  // The server has accepted the balances sent last: the network delivered the request twice, or the response
  // was lost before another device was used.
  if (IsLastSent(*reply.inventory)) return reply.inventory;
  // If another device has changed the account, the server doesn't know anything gained or spent here since
  // both last agreed. Otherwise it lacks only purchases that never reached it.
  const auto unpaid = WithoutPaid(_sent, ReadRewards(_sentPaidGoods.Value.value_or("")));
  if (_standing != Standing::Outdone) return unpaid;
  auto agreed = AgreedBalances(*reply.inventory).value_or(unpaid);
  agreed.unlimitedLife = unpaid.unlimitedLife;
  return agreed;
}

// A server that was restored from a backup has lost confirmed progress. That is the case if its highest level
// is below the confirmed one, or if its counter is lower than this device's and it hasn't chosen this
// device's progress.
void SyncFullCommand::PerformSuccessOperation(Reply& reply) {
  if (!reply.inventory) throw wire::Error("the balances are missing");
  if (HighestLevel(reply).levelNo > mostLevels) throw wire::Error("the highest level is out of range");
  const LevelHelper& levels = *LevelHelper::Instance();
  const int highestLevel = levels.GetHighestLevelUserWon();
  const wire::InventoryMetaData here = BalancesHere();
  const bool isOurs = reply.clientChosen == 1;
  const bool isPutBack = HighestLevel(reply).levelNo < levels.HighestLevelConfirmed() ||
                         (!isOurs && _standing == Standing::Ahead);
  const AddedUp sum = AddUp(reply, here, Agreed(reply, isPutBack));
  Transaction changes(*DatabaseManager::Instance());
  if (isPutBack) MarkAllUntold();
  FastPropertiesHelper::Instance()->SetSyncId(_number);
  FastPropertiesHelper::Instance()->SetAnswerOpen(true);  // until the number in this response is stored
  StoreLevels(reply, isPutBack);
  TessaryDateTime::UpdateServerTimeAndResetEarnedLifeCount(reply.serverTime, {});
  StoreBalances(reply, sum);
  if (isOurs || !sum.HasToBeTold) PaidGoods::Confirm(_sentPaidGoods.Value);
  ChestHelper::Instance()->SyncChestsFromBackend(reply.chests);
  UserIdHelper::Instance()->ProgressArrived();
  changes.Commit();
  if (sum.HasToBeTold) InventoryHelper::Instance()->ForceSyncServerNow();
  _onComplete(true,
              isOurs || (levels.GetHighestLevelUserWon() == highestLevel && IsSame(here, sum.Balances)));
  AskForLeague();
  UserIdHelper::Instance()->PushTagChanged(
      Constants::PushLevelTag, std::to_string(LevelHelper::Instance()->GetHighestLevelUserWon() + 1));
}

// Stores the server's highest level, which stands for all earlier ones, even if only a newer version of the
// game knows it. Keeps levels won during the synchronisation, and those that a restored server has lost.
void SyncFullCommand::StoreLevels(const Reply& reply, bool isPutBack) const {
  LevelHelper& levels = *LevelHelper::Instance();
  std::vector<LevelEntity> staying = levels.GetUnSyncedLevels();
  if (!isPutBack)
    std::erase_if(staying, [this](const LevelEntity& level) { return WasSent(_sentLevels, level); });
  levels.Reset();
  if (const auto highest = HighestLevel(reply); highest.levelNo > 0) {
    levels.SaveOrUpdateLevel(highest.levelNo, highest.score, highest.stars);
    levels.MarkLevelsSynced({levels.GetLevelEntity(highest.levelNo)});
  }
  for (const LevelEntity& level : staying) levels.SaveOrUpdateLevel(level.LevelNo, level.Score, level.Stars);
}

void SyncFullCommand::StoreBalances(const Reply& reply, const AddedUp& sum) const {
  InventoryHelper& inventory = *InventoryHelper::Instance();
  LifeStatusHelper& lives = *LifeStatusHelper::Instance();
  if (reply.deltaInventory) inventory.DeltaInventorySyncTimeStamp = engine::Clock::Current().SinceStart();
  KeepAgreedBalances(*reply.inventory);
  inventory.SyncInventoryFromBackend(sum.Balances, !sum.HasToBeTold);
  lives.ReInit();
  lives.UpdateUnlimitedLifeFromBackend(sum.Balances.unlimitedLife, sum.HasToBeTold);
}

}  // namespace game
