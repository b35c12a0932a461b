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

// Asks how far the server has come with this device, where an answer got lost. It takes a device that is one
// answer behind for the newest, and one that is two behind for an old one: a synchronisation whose answer
// gets lost, too, must not begin one behind.
class CatchUpCommand : public CommandOf<wire::MessageTypes::PING_MSG, NoBody, wire::PingResponseMessage> {
 public:
  using Completion = Callback<bool /*success*/, Standing, int /*the server's number*/>;
  explicit CatchUpCommand(Completion onEnd, int tries = 1) : _onEnd(std::move(onEnd)), _tries(tries) {}

 private:
  // A lower number may only lag behind: it is believed when it stays for a while.
  void PerformSuccessOperation(Reply& reply) override {
    const Standing standing = ServerCounter::Judge(reply.lastDeviceId, reply.syncId);
    if (standing == Standing::Ahead && _tries < mostTries) {
      CommandList again;
      again.Add<CatchUpCommand>(_onEnd, _tries + 1);
      return BackendCaller::SendLater(std::move(again), ServerCounter::SecondsToCatchUp);
    }
    if (standing == Standing::Newest) FastPropertiesHelper::Instance()->SetSyncId(reply.syncId);
    _onEnd(true, standing, reply.syncId);
  }
  void FailedAndNoReply(bool) override { _onEnd(false, Standing::Newest, 0); }

  static constexpr int mostTries = 4;
  Completion _onEnd;
  int _tries;
};

constexpr int mostLevels = 1'000'000;

// One without a number when there is none.
wire::UserLevelProgressMetaData HighestLevel(const wire::SyncFullResponseMessage& reply) {
  wire::UserLevelProgressMetaData highest;
  for (const auto& level : reply.levelProgress)
    if (level.levelNo > highest.levelNo) highest = level;
  return highest;
}

// For an account of which the server has none.
void AddFirstBalances(wire::InventoryMetaData& balances) {
  const InventoryHelper& inventory = *InventoryHelper::Instance();
  balances.coins += inventory.DefaultUserCoins;
  balances.life = inventory.DefaultUserLife;
}

// The levels decide whether the player belongs there.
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

// Whoever lacks the account's progress has told the server nothing yet, so no answer can be lost.
void SyncFullCommand::Synchronise(Completion onComplete) {
  if (UserIdHelper::Instance()->IsProgressMissing()) return BackendCaller::Send<SyncFullCommand>(onComplete);
  BackendCaller::Send<CatchUpCommand>([onComplete](bool isReached, Standing standing, int number) {
    if (!isReached) return onComplete(false, false);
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
  const Completion onExchanged = [onEnd](bool success, bool) {
    success ? void(StartTask(TellRest(onEnd), LifeTime::App)) : onEnd(false);
  };
  if (IsItReallyNeeded() || UserIdHelper::Instance()->IsProgressMissing()) return Synchronise(onExchanged);
  if (!always && !CommandManager::IsSettling()) return onEnd(true);
  BackendCaller::Send<CatchUpCommand>([onExchanged](bool isReached, Standing standing, int) {
    if (standing != Standing::Ahead) return onExchanged(isReached, true);
    CommandList all;
    all.Add<SyncFullCommand>(onExchanged, standing);
    BackendCaller::SendNext(std::move(all));
  });
}

// What has come on top while the server thought. The wait ends with the game.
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

void SyncFullCommand::FetchAccount(Callback<> onEnd) {
  Synchronise([onEnd](bool success, bool) {
    onEnd();
    if (!success) BackendCaller::Send<PingCommand>();
  });
}

// The device with the higher level goes on with its balances. Those that the server has must not get lost: a
// device that lacks them keeps its levels back until it has them.
void SyncFullCommand::Fill(Message& message) {
  const bool isMissing = UserIdHelper::Instance()->IsProgressMissing();
  if (_standing == Standing::Ahead) MarkAllUntold();
  if (!isMissing && _standing != Standing::Outdone)
    _sentLevels = LevelHelper::Instance()->GetUnSyncedLevels();
  message.levelProgress = LevelProgress(_sentLevels);
  message.inventory = CreateInventoryMetaData();
  _sent = BalancesHere();
  _sentPaidGoods = SimpleSyncPropertiesDAO::Instance()->Send(KeyPaidGoods);
  _agreed = isMissing ? wire::InventoryMetaData{.life = _sent.life} : NoteAgreed();
  if (isMissing) AddFirstBalances(*message.inventory);
  message.chests.emplace().tavoChest = ChestHelper::Instance()->GetCurrentTavoChestLevel();
  if (!ChampionsLeagueHelper::IsInChampionsLeague()) return;
  message.clId = ChampionsLeagueHelper::LeagueId();
  message.clLevel = ChampionsLeagueHelper::CurrentStage();
}

// When another device has gone on, all that was gained and spent here since both last agreed is news to the
// server; else only what was paid for and never reached it.
wire::InventoryMetaData SyncFullCommand::NoteAgreed() const {
  wire::InventoryMetaData agreed = WithoutPaid(_sent, ReadRewards(_sentPaidGoods.Value.value_or("")));
  if (_standing != Standing::Outdone) {
    KeepSentBalances(_sent);
  } else if (auto before = AgreedBalances()) {
    KeepAgreedBalances(*before);  // what was sent before has nothing to do with the answer to this
    before->unlimitedLife = agreed.unlimitedLife;
    agreed = *before;
  }
  return agreed;
}

// A server that has answered takes this device for the one that has the account's progress, and its balances
// for the right ones.
void SyncFullCommand::FailedAndNoReply(bool mayHaveArrived) {
  UserIdHelper& player = *UserIdHelper::Instance();
  if (mayHaveArrived && player.IsProgressMissing())
    engine::Guarded("SyncFullCommand", [&] { player.InitDeviceId(); });
  _onComplete(false, false);
}

// A server that was put back to a backup has lost what it had confirmed: its counter tells, or its levels
// when another device has gone on since. Of two amounts the larger one holds.
void SyncFullCommand::PerformSuccessOperation(Reply& reply) {
  if (!reply.inventory) throw wire::Error("a synchronisation without balances");
  if (HighestLevel(reply).levelNo > mostLevels)
    throw wire::Error("a synchronisation with a level that can't be");
  const LevelHelper& levels = *LevelHelper::Instance();
  const int highestLevel = levels.GetHighestLevelUserWon();
  const wire::InventoryMetaData here = BalancesHere();
  const bool isOurs = reply.clientChosen == 1;
  const bool isPutBack = !isOurs && (_standing == Standing::Ahead ||
                                     HighestLevel(reply).levelNo < levels.HighestLevelConfirmed());
  Transaction changes(*DatabaseManager::Instance());
  if (isPutBack) {
    _agreed = Smaller(here, *reply.inventory);
    _sentLevels.clear();
    MarkAllUntold();
  }
  const AddedUp sum = AddUp(reply, here, isOurs ? _sent : _agreed);
  FastPropertiesHelper::Instance()->SetSyncId(_number);
  FastPropertiesHelper::Instance()->SetAnswerOpen(true);  // until the number after this is stored, too
  StoreLevels(reply);
  TessaryDateTime::UpdateServerTimeAndResetEarnedLifeCount(reply.serverTime, {});
  StoreBalances(reply, sum);
  if (isOurs) PaidGoods::Confirm(_sentPaidGoods.Value);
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

// The highest level stands for all before it, also one that only a newer game knows. What was won while the
// server thought stays.
void SyncFullCommand::StoreLevels(const Reply& reply) const {
  LevelHelper& levels = *LevelHelper::Instance();
  std::vector<LevelEntity> wonSince = levels.GetUnSyncedLevels();
  std::erase_if(wonSince, [this](const LevelEntity& level) { return WasSent(_sentLevels, level); });
  levels.Reset();
  if (const auto highest = HighestLevel(reply); highest.levelNo > 0) {
    levels.SaveOrUpdateLevel(highest.levelNo, highest.score, highest.stars);
    levels.MarkLevelsSynced({levels.GetLevelEntity(highest.levelNo)});
  }
  for (const LevelEntity& level : wonSince) levels.SaveOrUpdateLevel(level.LevelNo, level.Score, level.Stars);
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
