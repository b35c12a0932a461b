#include "backend/sync_full_command.h"

#include <algorithm>

#include "backend/backend_caller.h"
#include "backend/inventory_record.h"
#include "backend/progress_commands.h"
#include "backend/server_value.h"
#include "backend/session_commands.h"
#include "data/chest_helper.h"
#include "data/database_manager.h"
#include "data/fast_properties_helper.h"
#include "data/gifts.h"
#include "data/inventory_helper.h"
#include "data/inventory_item_type.h"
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
  explicit CatchUpCommand(Callback<bool> onEnd) : _onEnd(std::move(onEnd)) {}

 private:
  void PerformSuccessOperation(Reply& reply) override {
    FastPropertiesHelper& own = *FastPropertiesHelper::Instance();
    if (reply.lastDeviceId == UserIdHelper::Instance()->DeviceId && own.IsInStep(reply.syncId))
      own.SetSyncId(reply.syncId);
    _onEnd(true);
  }
  void FailedAndNoReply(bool) override { _onEnd(false); }

  Callback<bool> _onEnd;
};

int UnlimitedLife() { return InventoryHelper::Instance()->GetItemAmount(InventoryItemType::UnlimitedLife); }

// The levels decide whether the player belongs there.
void AskForLeague() {
  LogManager::Debug(LogTags::ChampionsLeague,
                    "SyncLevelCommand and CheckStatusCommand called after SyncFullCommand.");
  CommandList commands;
  commands.Add<CLSyncLevelCommand>();
  ChampionsLeagueHelper::CheckStatusCommandOnMapLoad(commands);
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
  BackendCaller::Send<CatchUpCommand>([onComplete](bool isReached) {
    if (!isReached) return onComplete(false, false);
    CommandList all;
    all.Add<SyncFullCommand>(onComplete);
    BackendCaller::SendNext(std::move(all));
  });
}

bool SyncFullCommand::IsStep(const Command& command) {
  return dynamic_cast<const SyncFullCommand*>(&command) || dynamic_cast<const CatchUpCommand*>(&command);
}

void SyncFullCommand::TellAll(Callback<bool> onEnd, bool always) {
  if (!always && !IsItReallyNeeded()) return onEnd(true);
  Synchronise([onEnd](bool success, bool) {
    success ? void(StartTask(TellRest(onEnd), LifeTime::App)) : onEnd(false);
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

// The device with the higher level goes on with its balances. One that lacks the account's balances keeps its
// levels back until it has them.
void SyncFullCommand::Fill(Message& message) {
  _wasMissing = UserIdHelper::Instance()->IsProgressMissing();
  if (!_wasMissing) _sentLevels = LevelHelper::Instance()->GetUnSyncedLevels();
  message.levelProgress = LevelProgress(_sentLevels);
  message.inventory = _sentInventory = CreateInventoryMetaData();
  message.chests.emplace().tavoChest = ChestHelper::Instance()->GetCurrentTavoChestLevel();
  _sentUnlimitedLife = UnlimitedLife();
  _sentPaidGoods = SimpleSyncPropertiesDAO::Instance()->Send(KeyPaidGoods);
  if (!ChampionsLeagueHelper::IsInChampionsLeague()) return;
  message.clId = ChampionsLeagueHelper::LeagueId();
  message.clLevel = ChampionsLeagueHelper::CurrentStage();
}

// A server that has answered takes this device for the one that has the account's progress, and its balances
// for the right ones.
void SyncFullCommand::FailedAndNoReply(bool mayHaveArrived) {
  UserIdHelper& player = *UserIdHelper::Instance();
  if (mayHaveArrived && player.IsProgressMissing())
    engine::Guarded("SyncFullCommand", [&] { player.InitDeviceId(); });
  _onComplete(false, false);
}

void SyncFullCommand::PerformSuccessOperation(Reply& reply) {
  if (!reply.inventory) throw wire::Error("a synchronisation without balances");
  Transaction changes(*DatabaseManager::Instance());
  StoreLevels(reply);
  TessaryDateTime::UpdateServerTimeAndResetEarnedLifeCount(reply.serverTime, {});
  const bool serverKnows = StoreBalances(reply);
  ChestHelper::Instance()->SyncChestsFromBackend(reply.chests);
  UserIdHelper::Instance()->ProgressArrived();
  changes.Commit();
  if (!serverKnows) InventoryHelper::Instance()->ForceSyncServerNow();
  _onComplete(true, reply.clientChosen == 1);
  AskForLeague();
  UserIdHelper::Instance()->PushTagChanged(
      Constants::PushLevelTag, std::to_string(LevelHelper::Instance()->GetHighestLevelUserWon() + 1));
}

// The highest level stands for all before it. What was won while the server thought stays.
void SyncFullCommand::StoreLevels(const Reply& reply) const {
  LevelHelper& levels = *LevelHelper::Instance();
  std::vector<LevelEntity> wonSince = levels.GetUnSyncedLevels();
  std::erase_if(wonSince, [this](const LevelEntity& level) { return WasSent(_sentLevels, level); });
  levels.Reset();
  const auto highest = std::max_element(reply.levelProgress.begin(), reply.levelProgress.end(),
                                        [](const auto& a, const auto& b) { return a.levelNo < b.levelNo; });
  if (highest != reply.levelProgress.end() && highest->levelNo > 0) {
    const int levelNo = std::min(highest->levelNo, Constants::HighestLevel());
    levels.SaveOrUpdateLevel(levelNo, highest->score, highest->stars);
    levels.MarkLevelsSynced({levels.GetLevelEntity(levelNo)});
  }
  for (const LevelEntity& level : wonSince) levels.SaveOrUpdateLevel(level.LevelNo, level.Score, level.Stars);
}

// What the server adds, what was gained and spent while it thought, and what was paid for and never reached
// it, it has to learn of in its turn.
bool SyncFullCommand::StoreBalances(const Reply& reply) const {
  InventoryHelper& inventory = *InventoryHelper::Instance();
  wire::InventoryMetaData balances = *reply.inventory;
  if (reply.deltaInventory) {
    inventory.DeltaInventorySyncTimeStamp = engine::Clock::Current().SinceStart();
    MergeInto(balances, *reply.deltaInventory);
    balances.unlimitedLife = std::max(0, balances.unlimitedLife + reply.deltaInventory->unlimitedLife);
  }
  const bool isOurs = reply.clientChosen == 1, isNew = _wasMissing && !isOurs;
  const wire::InventoryMetaData now = CreateInventoryMetaData(),
                                known = isNew ? wire::InventoryMetaData{.life = now.life} : _sentInventory;
  const bool isAsKnown = IsSame(now, known);
  if (!isAsKnown) {
    MergeInto(balances, Difference(now, known));
    balances.userType |= now.userType & ~known.userType;
  }
  LifeStatusHelper& lives = *LifeStatusHelper::Instance();
  if (isNew || UnlimitedLife() != _sentUnlimitedLife)
    balances.unlimitedLife = std::max(balances.unlimitedLife, lives.GetUnlimitedLifeTime());
  const Rewards paid = isOurs || isNew ? Rewards() : PaidGoods::Read(_sentPaidGoods.Value);
  const bool serverKnows = !reply.deltaInventory && isAsKnown && paid.empty();
  inventory.SyncInventoryFromBackend(balances, serverKnows);
  lives.ReInit();
  lives.UpdateUnlimitedLifeFromBackend(balances.unlimitedLife, true);
  if (isOurs) PaidGoods::Confirm(_sentPaidGoods.Value);
  if (!paid.empty()) {
    Gifts::Claim(paid, false);
    inventory.SetUserType(UserType::USER_TYPE_PAID, true);
  }
  return serverKnows;
}

}  // namespace game
