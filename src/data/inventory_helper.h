// The player's balances: coins, boosters, stars, lives.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "data/inventory_dao.h"
#include "engine/object.h"
#include "engine/per_run.h"
#include "engine/routine.h"
#include "engine/signal.h"

namespace wire {
struct InventoryMetaData;
}

namespace game {

enum class InventoryItemType : int;
enum class UserType : int;

// A type of goods, and the field that contains its balance in the game server's messages.
struct BalanceField {
  InventoryItemType Type;
  int32_t wire::InventoryMetaData::* Amount;
};
// Returns the type and field of each balance that is a simple count. Excludes flags (UserType) and durations
// (UnlimitedLife).
const std::vector<BalanceField>& BalanceFields();

// Reads and changes the player's balances. Reading needs no database query; changes are stored before the
// call returns. A balance that was never set is 0. `syncNow`: whether to send the change to the server in the
// next frame, together with all other changes of this frame.
class InventoryHelper : public engine::Object, public engine::RunService<InventoryHelper> {
 public:
  static constexpr int DefaultUserCoins = 200;

  InventoryHelper();

  int GetItemAmount(InventoryItemType type) const;
  // Adds to a balance and returns the new one. Negative amounts are rejected.
  int AddItemAmount(InventoryItemType type, int amount, bool syncNow);
  // Subtracts from a balance. Returns false if the balance is too low, and throws if the disk is full. In
  // both cases, nothing changes. Negative amounts are rejected.
  [[nodiscard]] bool SpendItemIfPossible(InventoryItemType type, int amount, bool syncNow);
  // Overwrites a balance. `notSynced`: whether the new balance still has to be sent to the server. Negative
  // amounts are rejected.
  void SetItemAmount(InventoryItemType type, int amount, bool notSynced, bool syncNow);

  // Adds flags to the account.
  void SetUserType(UserType flags, bool notSynced);
  // Whether the account has all of these flags.
  bool IsUserTypeExists(UserType flags) const;

  // Gives a new player the initial coins and lives. Existing balances are kept, even if they are 0.
  void SetInitialValues();
  void RemovePiggyBankCoins();
  // Called when the account changes. Deletes all balances.
  void Reset();

  // Whether the server knows the current value of this balance.
  bool IsSynced(InventoryItemType type) const;
  bool AreThereUnsyncedItems() const;
  void MarkInventoriesAsSynced();
  // Returns the balances of goods that only newer versions of the game know, in the format of the server's
  // messages. They are sent back to the server unchanged.
  std::string UnknownBalances() const;
  // Called after an update of the game. If this version knows goods from UnknownBalances, adds them to the
  // player's balances.
  void MigrateUnknownBalances();
  // Replaces the player's balances with the result of merging them with the server's.
  // `markInventoriesSynced`: whether the server already has the merged balances. If not, the caller has to
  // call ForceSyncServerNow.
  void SyncInventoryFromBackend(const wire::InventoryMetaData& inventory, bool markInventoriesSynced);
  // Raises SyncRequested immediately, even if an earlier request is still pending.
  void ForceSyncServerNow();

  // Raised when the balances have to be sent to the server. The handler receives a function to call after the
  // response. Until it is called or destroyed, further changes don't raise the signal.
  engine::Signal<std::function<void()>> SyncRequested;
  // Raised with the number of coins that were spent.
  engine::Signal<int> CoinsSpent;
  // Raised when the player has received what they bought for money, so that visible offers and booster counts
  // can be updated.
  engine::Signal<> PurchaseGranted;

  // Number of coins that the coin counter doesn't show yet. Managed by HeldCoins.
  int DelayedCoins = 0;
  // Number of lives of a new player.
  int DefaultUserLife = 5;
  // Timeout in seconds for merging balance changes that the server has made itself (deltaInventory). After
  // this time, the merge counts as finished even if the server hasn't responded.
  static constexpr double MaxDeltaInventorySyncTime = 5;
  // When the game last began to merge balance changes made by the server (Clock::SecondsSinceStart). Reset to
  // the initial value when the merge has finished.
  double DeltaInventorySyncTimeStamp = -MaxDeltaInventorySyncTime;
  bool IsDeltaSyncInProgress() const;

 private:
  const InventoryItemEntity* Find(InventoryItemType type) const;
  void Store(InventoryItemType type, int amount, bool notSynced);
  void StoreUnknownBalances(const std::string& fields);
  void InventoryChanged();
  static engine::Routine SyncInventory(engine::Ref<InventoryHelper> inventory);
  void CancelPendingSync();
  void RequestSync(void (InventoryHelper::*onEnded)());
  void OnSyncCompleted() { _syncPending = false; }
  void OnForcedSyncCompleted();

  InventoryDao _dao;
  std::vector<InventoryItemEntity> _items;  // cached rows of the table
  bool _syncPending = false;
  engine::RoutineHandle _sync;
  uint64_t _lastLogFrame = 0;
};

}  // namespace game
