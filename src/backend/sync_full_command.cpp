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
#include "data/level_helper.h"
#include "data/life_status_helper.h"
#include "data/paid_goods.h"
#include "data/tessary_date_time.h"
#include "data/transaction.h"
#include "data/user_id_helper.h"
#include "engine/clock.h"
#include "engine/guard.h"
#include "league/champions_league_helper.h"
#include "league/cl_commands.h"
#include "shell/constants.h"
#include "shell/log_manager.h"
#include "shell/task.h"
#include "wire/session_messages.h"

namespace game {
namespace {

bool WasSent(const std::vector<LevelEntity>& sent, const LevelEntity& level) {
  return std::any_of(sent.begin(), sent.end(), [&](const LevelEntity& other) {
    return other.LevelNo == level.LevelNo && other.Score >= level.Score && other.Stars >= level.Stars;
  });
}

// Updates this device's copy of the server's change counter before a synchronisation, in case an earlier
// response was lost. Without this, a second lost response would leave this device two changes behind, and the
// server would treat it as out of date.
class CatchUpCommand : public CommandOf<wire::MessageTypes::PING_MSG, NoBody, wire::PingResponseMessage> {
 public:
  using CompletionCallback = Callback<bool /*success*/, SyncState, int /*the server's number*/>;
  explicit CatchUpCommand(CompletionCallback onEnd, int tries = 1)
      : _onEnd(std::move(onEnd)), _tries(tries) {}

 private:
  // If the server's change counter is lower than this device's, sends the ping again, because the response
  // may come from a replica that lags behind. After several tries, assumes that the server was restored from
  // a backup, and reports ServerOutdated.
  void PerformSuccessOperation(Reply& reply) override {
    const SyncState syncState = ServerCounter::Compare(reply.lastDeviceId, reply.syncId);
    if (syncState == SyncState::ServerOutdated && _tries < MaxTries) {
      CommandList retry;
      retry.Add<CatchUpCommand>(_onEnd, _tries + 1);
      return BackendCaller::SendLater(std::move(retry), ServerCounter::RetryDelay);
    }
    if (syncState == SyncState::UpToDate) ServerCounter::Adopt(reply.syncId);
    _onEnd(true, syncState, reply.syncId);
  }
  void FailedAndNoReply(bool) override { _onEnd(false, SyncState::UpToDate, 0); }

  static constexpr int MaxTries = 4;
  CompletionCallback _onEnd;
  int _tries;
};

constexpr int MaxLevel = 1'000'000;

// Returns the highest level in the reply, or a level with the number 0 if there is none.
wire::UserLevelProgressMetaData HighestLevel(const wire::SyncFullResponseMessage& reply) {
  wire::UserLevelProgressMetaData highest;
  for (const auto& level : reply.levelProgress)
    if (level.levelNo > highest.levelNo) highest = level;
  return highest;
}

void Validate(const wire::SyncFullResponseMessage& reply) {
  if (!reply.inventory) throw wire::Error("the balances are missing");
  if (HighestLevel(reply).levelNo > MaxLevel) throw wire::Error("the highest level is out of range");
}

// Marks the balance as unknown to the server, by storing the same amount again.
void MarkUnsynced(InventoryItemType type) {
  InventoryHelper& inventory = *InventoryHelper::Instance();
  inventory.SetItemAmount(type, inventory.GetItemAmount(type), true, false);
}

// Adds a new player's initial coins, and sets the initial number of lives.
void AddNewPlayerBalances(wire::InventoryMetaData& balances) {
  const InventoryHelper& inventory = *InventoryHelper::Instance();
  balances.coins += inventory.DefaultUserCoins;
  balances.life = inventory.DefaultUserLife;
}

// Requests the state of the champions league after a synchronisation. The player's level may have changed,
// and it decides whether they can take part.
void RequestLeagueStatus() {
  LogManager::Debug(LogTags::ChampionsLeague,
                    "SyncLevelCommand and CheckStatusCommand called after SyncFullCommand.");
  CommandList commands;
  commands.Add<CLSyncLevelCommand>();
  ChampionsLeagueHelper::AddStatusCommand(commands);
  BackendCaller::Send(std::move(commands));
}

}  // namespace

bool SyncFullCommand::IsItReallyNeeded() {
  return LevelHelper::Instance()->AreThereUnSyncedLevelsCount() ||
         InventoryHelper::Instance()->AreThereUnsyncedItems() ||
         !ChestHelper::Instance()->IsTavoChestSynced();
}

// If this device hasn't loaded the account's progress yet, synchronises immediately. It hasn't sent any other
// changes by then, so there are no lost responses to catch up with. In all other cases, requests the server's
// change counter first. Then synchronises if the server was restored from a backup or if `force` is set.
void SyncFullCommand::Synchronise(CompletionCallback onComplete, bool force) {
  if (UserIdHelper::Instance()->IsProgressMissing()) return BackendCaller::Send<SyncFullCommand>(onComplete);
  BackendCaller::Send<CatchUpCommand>([=](bool success, SyncState syncState, int number) {
    const bool isServerOutdated = syncState == SyncState::ServerOutdated;
    const bool isNeeded = force || isServerOutdated;
    if (!success || !isNeeded) {
      const bool clientChosen = success;  // this device keeps its progress
      return onComplete(success, clientChosen);
    }
    // An outdated counter is as good as unknown (0). The next one is then stored, whatever its value.
    const int knownNumber = isServerOutdated ? 0 : number;
    CommandList all;
    all.Add<SyncFullCommand>(onComplete, syncState, knownNumber);
    BackendCaller::SendImmediately(std::move(all));
  });
}

void SyncFullCommand::MarkAllUnsynced() {
  LevelHelper::Instance()->MarkLevelsUnsynced();
  // One marked balance is enough to send all of them, except for the time of unlimited lives.
  MarkUnsynced(InventoryItemType::Coins);
  const bool hasUnlimitedLives =
      InventoryHelper::Instance()->GetItemAmount(InventoryItemType::UnlimitedLife) > 0;
  if (hasUnlimitedLives) MarkUnsynced(InventoryItemType::UnlimitedLife);
  ServerValue::MarkAllUnsynced();
}

bool SyncFullCommand::IsSyncCommand(const Command& command) {
  return dynamic_cast<const SyncFullCommand*>(&command) || dynamic_cast<const CatchUpCommand*>(&command);
}

// If the server or this device lacks progress, synchronises. If neither does, but `force` is set or another
// synchronisation is in progress, only asks the server for its change counter. That shows whether the server
// has lost progress, and Synchronise then sends it again.
void SyncFullCommand::SendAllProgress(Callback<bool> onEnd, bool force) {
  const bool needsSync = IsItReallyNeeded() || UserIdHelper::Instance()->IsProgressMissing();
  const bool shouldAskServer = force || CommandManager::IsSyncing();
  if (!needsSync && !shouldAskServer) return onEnd(true);
  const auto onSynchronised = [onEnd](bool success, bool) {
    if (success)
      StartTask(SendRemainingProgress(onEnd), LifeTime::App);
    else
      onEnd(false);
  };
  Synchronise(onSynchronised, needsSync);
}

// Sends changes made during the synchronisation, and waits up to ten seconds until the server has confirmed
// them.
engine::Routine SyncFullCommand::SendRemainingProgress(Callback<bool> onEnd) {
  constexpr int maxChecks = 100;
  constexpr float checkInterval = 0.1f;
  if (IsItReallyNeeded()) {
    CommandList rest;
    ServerValue::AddUnsynced(rest);
    rest.Add<SyncLevelCommand>();
    rest.Add<SyncInventoryCommand>();
    BackendCaller::Send(std::move(rest));
  }
  for (int i = 0; i < maxChecks && IsItReallyNeeded(); ++i) co_await engine::Seconds(checkInterval);
  onEnd(!IsItReallyNeeded());
}

// Reports whether the player is still signed in to the account, even if its progress couldn't be fetched. If
// the server has rejected the account, the player has returned to their previous guest account, or has no
// account (id 0). In the first case, fetches the progress of the guest account before reporting false.
void SyncFullCommand::FetchAccountProgress(Callback<bool> onEnd) {
  const int64_t requestedId = UserIdHelper::Instance()->UserId;
  Synchronise([onEnd, requestedId](bool success, bool) {
    const int64_t userId = UserIdHelper::Instance()->UserId;
    const bool stays = userId == requestedId;
    const bool hasReturnedToGuest = !stays && userId != 0;
    if (!success && hasReturnedToGuest) return FetchAccountProgress([onEnd](bool) { onEnd(false); });
    onEnd(stays);
    if (!success) BackendCaller::Send<PingCommand>();  // the response starts a synchronisation if needed
  });
}

// Sends no levels if this device doesn't have the account's latest progress. If it sent a higher level than
// the server has, the server would replace the account's balances with this device's outdated ones.
void SyncFullCommand::Fill(Message& message) {
  const bool isMissing = UserIdHelper::Instance()->IsProgressMissing();
  if (_syncState == SyncState::ServerOutdated) MarkAllUnsynced();
  _sent = LocalBalances();
  _sentPaidGoods = PaidGoods::Unconfirmed();
  const bool hasLatestProgress = !isMissing && _syncState != SyncState::DeviceOutdated;
  if (hasLatestProgress) {
    _sentLevels = LevelHelper::Instance()->GetUnSyncedLevels();
    StoreSentBalances(_sent);
  }
  message.levelProgress = LevelProgress(_sentLevels);
  message.inventory = CreateInventoryMetaData();
  if (isMissing) AddNewPlayerBalances(*message.inventory);
  message.chests.emplace().tavoChest = ChestHelper::Instance()->GetCurrentTavoChestLevel();
  if (ChampionsLeagueHelper::IsInChampionsLeague()) {
    message.clId = ChampionsLeagueHelper::LeagueId();
    message.clLevel = ChampionsLeagueHelper::CurrentStage();
  }
}

// If the response with the account's progress was lost, creates a new device id, so that the server doesn't
// consider this device up to date.
void SyncFullCommand::FailedAndNoReply(bool mayHaveArrived) {
  UserIdHelper& player = *UserIdHelper::Instance();
  if (mayHaveArrived && player.IsProgressMissing())
    engine::RunGuarded("SyncFullCommand", [&] { player.InitDeviceId(); });
  _onComplete(false, false);
}

// Returns the balances from which the server and this device both started, for MergeBalances. Returns none if
// the server was restored from a backup.
std::optional<wire::InventoryMetaData> SyncFullCommand::MergeBase(const Reply& reply,
                                                                  bool isServerRestored) const {
  if (reply.clientChosen == 1) return _sent;  // the server has adopted this device's balances
  if (isServerRestored) return {};
  // This device has gained all its balances since the switch to this account, so they are added to the
  // server's. Lives aren't added.
  if (UserIdHelper::Instance()->IsProgressMissing()) return wire::InventoryMetaData{.life = _sent.life};
  // If the server has the balances that this device sent last, use them as the base, so that only later
  // changes are merged.
  if (MatchesSentBalances(*reply.inventory)) return reply.inventory;
  // Exclude unconfirmed purchases from the merge base, so that MergeBalances adds them to the server's
  // balances.
  const auto withoutPurchases = SubtractPurchases(_sent, _sentPaidGoods);
  if (_syncState != SyncState::DeviceOutdated) return withoutPurchases;
  // Another device has changed the account, so use the last confirmed balances, if they are known.
  auto confirmed = ConfirmedBalances(*reply.inventory).value_or(withoutPurchases);
  confirmed.unlimitedLife = withoutPurchases.unlimitedLife;
  return confirmed;
}

// Whether the server was restored from a backup, and has therefore lost progress that it had confirmed.
bool SyncFullCommand::HasServerLostProgress(const Reply& reply) const {
  const bool hasLostLevels = HighestLevel(reply).levelNo < LevelHelper::Instance()->GetHighestSyncedLevel();
  const bool hasLostChanges = _syncState == SyncState::ServerOutdated && reply.clientChosen != 1;
  return hasLostLevels || hasLostChanges;
}

// Merges the progress of the server and this device, and stores the result.
void SyncFullCommand::PerformSuccessOperation(Reply& reply) {
  Validate(reply);
  const LevelHelper& levels = *LevelHelper::Instance();
  const int highestLevel = levels.GetHighestLevelUserWon();
  const wire::InventoryMetaData local = LocalBalances();
  const bool isServerRestored = HasServerLostProgress(reply);
  const MergedBalances merged = MergeBalances(reply, local, MergeBase(reply, isServerRestored));
  StoreProgress(reply, merged, isServerRestored);
  if (merged.ShouldBeSent) InventoryHelper::Instance()->ForceSyncServerNow();
  const bool isUnchanged = levels.GetHighestLevelUserWon() == highestLevel && IsSame(local, merged.Balances);
  const bool isProgressKept = reply.clientChosen == 1 || isUnchanged;
  _onComplete(true, isProgressKept);
  RequestLeagueStatus();
  UserIdHelper::Instance()->PushTagChanged(
      Constants::PushLevelTag, std::to_string(LevelHelper::Instance()->GetHighestLevelUserWon() + 1));
}

// Stores everything or nothing. If the server has lost progress, this device sends all its progress again.
void SyncFullCommand::StoreProgress(const Reply& reply, const MergedBalances& merged,
                                    bool isServerRestored) const {
  Transaction changes(*DatabaseManager::Instance());
  if (isServerRestored) MarkAllUnsynced();
  FastPropertiesHelper::Instance()->SetSyncId(_number);
  FastPropertiesHelper::Instance()->SetResponsePending(true);  // until the new counter is stored
  StoreLevels(reply, isServerRestored);
  TessaryDateTime::UpdateServerTimeAndResetEarnedLifeCount(reply.serverTime, {});
  StoreBalances(reply, merged);
  const bool hasServerPaidGoods = reply.clientChosen == 1 || !merged.ShouldBeSent;
  if (hasServerPaidGoods) PaidGoods::Confirm(_sentPaidGoods);
  ChestHelper::Instance()->SyncChestsFromBackend(reply.chests);
  UserIdHelper::Instance()->MarkProgressReceived();
  changes.Commit();
}

// Stores the highest level that the server has sent. All earlier levels then count as won, too. Keeps levels
// that the server hasn't received or has lost.
void SyncFullCommand::StoreLevels(const Reply& reply, bool isServerRestored) const {
  LevelHelper& levels = *LevelHelper::Instance();
  std::vector<LevelEntity> unsyncedLevels = levels.GetUnSyncedLevels();
  if (!isServerRestored)
    std::erase_if(unsyncedLevels, [this](const LevelEntity& level) { return WasSent(_sentLevels, level); });
  levels.Reset();
  if (const auto highest = HighestLevel(reply); highest.levelNo > 0) {
    levels.SaveOrUpdateLevel(highest.levelNo, highest.score, highest.stars);
    levels.MarkLevelsSynced({levels.GetLevelEntity(highest.levelNo)});
  }
  for (const LevelEntity& level : unsyncedLevels)
    levels.SaveOrUpdateLevel(level.LevelNo, level.Score, level.Stars);
}

void SyncFullCommand::StoreBalances(const Reply& reply, const MergedBalances& merged) const {
  InventoryHelper& inventory = *InventoryHelper::Instance();
  LifeStatusHelper& lives = *LifeStatusHelper::Instance();
  // Until the server has received the merged balances, pings mustn't compare the progress. They check this
  // time (see IsDeltaSyncInProgress).
  if (reply.deltaInventory)
    inventory.DeltaInventorySyncTimeStamp = engine::Clock::Current().SecondsSinceStart();
  StoreConfirmedBalances(*reply.inventory);
  inventory.SyncInventoryFromBackend(merged.Balances, !merged.ShouldBeSent);
  lives.ReInit();
  lives.UpdateUnlimitedLifeFromBackend(merged.Balances.unlimitedLife, merged.ShouldBeSent);
}

}  // namespace game
