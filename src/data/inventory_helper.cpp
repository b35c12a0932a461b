#include "data/inventory_helper.h"

#include <algorithm>
#include <limits>

#include "data/booster_catalogue.h"
#include "data/database_manager.h"
#include "data/keys.h"
#include "data/life_status_helper.h"
#include "data/simple_db_property_dao.h"
#include "data/transaction.h"
#include "data/user_id_helper.h"
#include "engine/base64.h"
#include "engine/clock.h"
#include "engine/loop.h"
#include "engine/one_shot.h"
#include "shell/constants.h"
#include "shell/log_manager.h"
#include "shell/task.h"
#include "wire/codec.h"
#include "wire/progress_messages.h"

namespace game {
namespace {
// Bit mask that covers all account flags (see UserType).
constexpr int UserTypeMask = 0xff;

// Sets a time so long ago that IsDeltaSyncInProgress returns false.
void EndDeltaSync(InventoryHelper& inventory) {
  inventory.DeltaInventorySyncTimeStamp = -InventoryHelper::MaxDeltaInventorySyncTime;
}
}  // namespace

const std::vector<BalanceField>& BalanceFields() {
  static const std::vector<BalanceField> balances = [] {
    using Server = wire::InventoryMetaData;
    std::vector<BalanceField> all{{InventoryItemType::Coins, &Server::coins},
                                  {InventoryItemType::Extra5Moves, &Server::extra5Moves},
                                  {InventoryItemType::Stars, &Server::stars},
                                  {InventoryItemType::Life, &Server::life}};
    for (const BoosterKind& booster : BoosterKinds()) all.push_back({booster.Type, booster.Balance});
    return all;
  }();
  return balances;
}

InventoryHelper::InventoryHelper() : _items(_dao.FindAll()) {
  DatabaseManager::Instance()->CacheInvalidated.Subscribe(*this, [this] { _items = _dao.FindAll(); });
}

const InventoryItemEntity* InventoryHelper::Find(InventoryItemType type) const {
  const auto found = std::find_if(_items.begin(), _items.end(), [type](const InventoryItemEntity& item) {
    return item.ItemId == engine::Index(type);
  });
  return found == _items.end() ? nullptr : &*found;
}

// Stores a balance. Updates the cache last, because writing to the database may reload it.
void InventoryHelper::Store(InventoryItemType type, int amount, bool notSynced) {
  const InventoryItemEntity* before = Find(type);
  InventoryItemEntity item = before ? *before : InventoryItemEntity{{}, engine::Index(type)};
  item.Amount = amount;
  if (notSynced) item.Synced = 0;
  _dao.CreateOrUpdate(item);
  const auto cached = std::ranges::find(_items, item.ItemId, &InventoryItemEntity::ItemId);
  if (cached == _items.end())
    _items.push_back(item);
  else
    *cached = item;
  // DelayedCoins is the part of the balance that the coin counter doesn't show yet. Players can already spend
  // these coins, so DelayedCoins is limited to the new balance.
  if (type == InventoryItemType::Coins) DelayedCoins = std::min(DelayedCoins, amount);
  if (type == InventoryItemType::UserType)
    UserIdHelper::Instance()->IsPaidUser = IsUserTypeExists(UserType::USER_TYPE_PAID);
}

int InventoryHelper::GetItemAmount(InventoryItemType type) const {
  const InventoryItemEntity* item = Find(type);
  return item ? item->Amount : 0;
}

int InventoryHelper::AddItemAmount(InventoryItemType type, int amount, bool syncNow) {
  const int balance = GetItemAmount(type);
  if (amount < 0) {
    LogManager::Error(LogTags::InventoryHelper, "A negative value can not be added to balance for type {0}",
                      Name(type));
  }
  if (amount <= 0) return balance;

  const int newBalance = int(std::min<int64_t>(int64_t{balance} + amount, std::numeric_limits<int>::max()));
  Store(type, newBalance, true);
  LogManager::Debug(LogTags::InventoryHelper, "{0} added and new balance is {1} for {2}", amount, newBalance,
                    Name(type));
  if (syncNow) InventoryChanged();
  return newBalance;
}

bool InventoryHelper::SpendItemIfPossible(InventoryItemType type, int amount, bool syncNow) {
  const int balance = GetItemAmount(type);
  if (amount < 0) {
    LogManager::Error(LogTags::InventoryHelper, "A negative value can not be spent from balance for type {0}",
                      Name(type));
    return false;
  }
  if (balance < amount) {
    LogManager::Debug(LogTags::InventoryHelper, "Not enough balance ({0}) for value {1} of type {2}", balance,
                      amount, Name(type));
    return false;
  }
  Store(type, balance - amount, true);
  if (syncNow) InventoryChanged();
  if (type == InventoryItemType::Coins) CoinsSpent(amount);
  LogManager::Debug(LogTags::InventoryHelper, "{0} decreased and new balance is {1} for type {2}", amount,
                    balance - amount, Name(type));
  return true;
}

void InventoryHelper::SetItemAmount(InventoryItemType type, int amount, bool notSynced, bool syncNow) {
  if (amount < 0) {
    LogManager::Error(LogTags::InventoryHelper, "A negative value can not be set for type:{0}", Name(type));
    return;
  }
  Store(type, amount, notSynced);
  if (syncNow) InventoryChanged();
  LogManager::Debug(LogTags::InventoryHelper, "Forced balance is {0} for {1}", amount, Name(type));
}

void InventoryHelper::SetUserType(UserType flags, bool notSynced) {
  const int all = GetItemAmount(InventoryItemType::UserType) | engine::Index(flags);
  SetItemAmount(InventoryItemType::UserType, all & UserTypeMask, notSynced, true);
}

bool InventoryHelper::IsUserTypeExists(UserType flags) const {
  const int missing = engine::Index(flags) & ~GetItemAmount(InventoryItemType::UserType);
  return (missing & UserTypeMask) == 0;
}

// Gives a new player the initial coins and lives. If the server still has to send the account's balances,
// adds no coins, because these balances include the initial coins.
void InventoryHelper::SetInitialValues() {
  Transaction transaction(*DatabaseManager::Instance());
  const int coins = UserIdHelper::Instance()->IsProgressMissing() ? 0 : DefaultUserCoins;
  if (!Find(InventoryItemType::Coins)) SetItemAmount(InventoryItemType::Coins, coins, true, true);
  if (!Find(InventoryItemType::Life)) SetItemAmount(InventoryItemType::Life, DefaultUserLife, true, true);
  transaction.Commit();
}

void InventoryHelper::RemovePiggyBankCoins() {
  const InventoryItemEntity* piggyBank = Find(InventoryItemType::PiggyBank);
  if (!piggyBank) return;
  _dao.DeleteEntity(*piggyBank->Id);
  _items.erase(_items.begin() + (piggyBank - _items.data()));
}

// Deletes all balances. Also cancels the pending synchronisation, so that the next account doesn't wait for
// its response.
void InventoryHelper::Reset() {
  _dao.RemoveAll();
  _items.clear();
  StoreUnknownBalances({});
  DelayedCoins = 0;
  CancelPendingSync();
}

bool InventoryHelper::IsSynced(InventoryItemType type) const {
  const InventoryItemEntity* item = Find(type);
  return item && item->Synced == 1;
}

bool InventoryHelper::AreThereUnsyncedItems() const {
  return std::any_of(_items.begin(), _items.end(),
                     [](const InventoryItemEntity& item) { return item.Synced == 0; });
}

void InventoryHelper::MarkInventoriesAsSynced() {
  _dao.MarkInventoriesAsSynced();
  for (InventoryItemEntity& item : _items) item.Synced = 1;
}

std::string InventoryHelper::UnknownBalances() const {
  const auto stored = SimpleDbPropertyDao::Instance()->FindValueByKey(KeyUnknownBalances);
  return engine::FromBase64(stored.value_or("")).value_or("");
}

void InventoryHelper::StoreUnknownBalances(const std::string& fields) {
  SimpleDbPropertyDao& properties = *SimpleDbPropertyDao::Instance();
  if (fields.empty())
    properties.DeleteByKey(KeyUnknownBalances);
  else
    properties.UpdateOrCreateValueByKey(KeyUnknownBalances, engine::ToBase64(fields));
}

void InventoryHelper::MigrateUnknownBalances() {
  const auto unknownBalances = wire::Read<wire::InventoryMetaData>(UnknownBalances());
  for (const auto& [type, amount] : BalanceFields())
    if (unknownBalances.*amount > 0) AddItemAmount(type, unknownBalances.*amount, false);
  StoreUnknownBalances(unknownBalances.UnknownFields);
}

void InventoryHelper::SyncInventoryFromBackend(const wire::InventoryMetaData& inventory,
                                               bool markInventoriesSynced) {
  // The server may not have these balances yet, because they can include changes merged on this device. If it
  // has them, `markInventoriesSynced` is set, and all of them are marked at the end.
  const auto replaceBalance = [this](InventoryItemType type, int amount) {
    constexpr bool notSynced = true, syncNow = false;
    SetItemAmount(type, amount, notSynced, syncNow);
  };
  Transaction changes(*DatabaseManager::Instance());
  for (const auto& [type, amount] : BalanceFields())
    if (type != InventoryItemType::Life) replaceBalance(type, inventory.*amount);
  replaceBalance(InventoryItemType::UserType, inventory.userType);
  replaceBalance(InventoryItemType::UnlimitedLife, inventory.unlimitedLife);
  StoreUnknownBalances(inventory.UnknownFields);
  LifeStatusHelper& lives = *LifeStatusHelper::Instance();
  lives.UpdateLifeAndTimeFromBackend(std::clamp(inventory.life, 0, lives.MaximumLifes()), inventory.lifeTime);
  if (markInventoriesSynced) MarkInventoriesAsSynced();
  changes.Commit();

  DelayedCoins = 0;
  if (markInventoriesSynced) EndDeltaSync(*this);
  UserIdHelper& user = *UserIdHelper::Instance();
  if (user.IsPaidUser) user.PushTagChanged(Constants::PushPayerTag, "1");
}

// Called after each change that has to be sent to the server. Starts a synchronisation, unless one is already
// pending. The log mentions that at most once per frame.
void InventoryHelper::InventoryChanged() {
  const engine::Loop* loop = engine::Loop::Instance();
  if (!loop) return;
  if (!_syncPending) {
    _syncPending = true;
    _sync = StartTask(SyncInventory(this), LifeTime::App);
  } else if (_lastLogFrame != loop->FrameNumber()) {
    LogManager::Debug(LogTags::InventoryHelper, "AsynInventroyUpdate is not null.");
    _lastLogFrame = loop->FrameNumber();
  }
}

// Waits for the next frame, so that all changes made in one frame are sent together. Then sends the balances,
// unless the server already knows all of them.
engine::Routine InventoryHelper::SyncInventory(engine::Ref<InventoryHelper> inventory) {
  co_await engine::NextFrame();
  if (!inventory) co_return;
  if (inventory->AreThereUnsyncedItems()) {
    inventory->RequestSync(&InventoryHelper::OnSyncCompleted);
  } else {
    LogManager::Debug(LogTags::InventoryHelper, "Sync will be ignored since not needed ({0}).", false);
    inventory->_syncPending = false;
  }
}

void InventoryHelper::CancelPendingSync() {
  _sync.Stop();
  _syncPending = false;
}

void InventoryHelper::ForceSyncServerNow() {
  LogManager::Debug(LogTags::InventoryHelper, "Force Sync Server Now!");
  CancelPendingSync();
  RequestSync(&InventoryHelper::OnForcedSyncCompleted);
}

// Requests a synchronisation of the balances. Calls `onEnded` after the response, or when the request is
// dropped.
void InventoryHelper::RequestSync(void (InventoryHelper::*onEnded)()) {
  const auto end = [inventory = engine::Ref(this), onEnded] {
    if (inventory) (inventory.Get()->*onEnded)();
  };
  SyncRequested(engine::OneShot<>(end, end));
}

bool InventoryHelper::IsDeltaSyncInProgress() const {
  return engine::Clock::Current().SecondsSinceStart() - DeltaInventorySyncTimeStamp <
         MaxDeltaInventorySyncTime;
}

void InventoryHelper::OnForcedSyncCompleted() {
  EndDeltaSync(*this);
  _syncPending = false;
}

}  // namespace game
