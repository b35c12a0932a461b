// Everything countable that the player owns: coins, boosters, stars, lives.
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

// A balance that the game server keeps as a plain number, and its place in the server's messages.
struct SentBalance {
  InventoryItemType Type;
  int32_t wire::InventoryMetaData::* Amount;
};
const std::vector<SentBalance>& SentBalances();

// Reads and changes the balances. Reading costs no query; a change is stored when the call returns. What was
// never written reads as 0. With `syncNow`, the server learns of the change in the next frame, together with
// all others of this frame.
class InventoryHelper : public engine::Object, public engine::RunService<InventoryHelper> {
 public:
  static constexpr int DefaultUserCoins = 200;

  InventoryHelper();

  int GetItemAmount(InventoryItemType type) const;
  // Adds to a balance and gives the new one. Negative amounts are refused.
  int AddItemAmount(InventoryItemType type, int amount, bool syncNow);
  // Takes from a balance when it is large enough, and tells whether it was. Negative amounts are refused.
  bool SpendItemIfPossible(InventoryItemType type, int amount, bool syncNow);
  // Overwrites a balance; with `notSynced`, the server doesn't have the new one. Negative amounts are
  // refused.
  void SetItemAmount(InventoryItemType type, int amount, bool notSynced, bool syncNow);

  // Adds flags to the account.
  void SetUserType(UserType flags, bool notSynced);
  // Whether the account has all of these flags.
  bool IsUserTypeExists(UserType flags) const;

  // Gives a new player the first coins and lives; balances that are stored stay, whatever they are.
  void SetInitialValues();
  void RemovePiggyBankCoins();
  // Forgets all balances, when the account changes.
  void Reset();

  // Whether the server has this balance, or any, and that it has them all now.
  bool IsSynced(InventoryItemType type) const;
  bool AreThereUnsyncedItems() const;
  void MarkInventoriesAsSynced();
  // Those that only a newer game knows, as fields of the server's messages. They go back as they came, and
  // count once the game was updated.
  std::string UnknownBalances() const;
  void TakeOverUnknownBalances();
  // Takes over what the server has. Without `markInventoriesSynced`, something was added to it that the
  // server doesn't know yet, and the caller follows with ForceSyncServerNow.
  void SyncInventoryFromBackend(const wire::InventoryMetaData& inventory, bool markInventoriesSynced);
  // Sends all balances at once, in place of a sync that waits for the next frame.
  void ForceSyncServerNow();

  // The balances are to be sent to the server. Call what is handed over once it has answered, or drop it when
  // no answer will come; until then, further changes wait.
  engine::Signal<std::function<void()>> SyncRequested;
  // Coins were spent: how many.
  engine::Signal<int> CoinsSpent;

  // How many coins of the balance the counter doesn't show yet. HeldCoins keeps them.
  int DelayedCoins = 0;
  // Lives of a new player, and the most that are taken over from the server.
  int DefaultUserLife = 5, MostLives = 5;
  // When a reply of the server began to merge balances (Clock::SinceStart). That takes
  // MaxDeltaInventorySyncTime seconds at most; so long ago it was when none does.
  static constexpr double MaxDeltaInventorySyncTime = 5;
  double DeltaInventorySyncTimeStamp = -MaxDeltaInventorySyncTime;
  bool IsDeltaSyncInProgress() const;

 private:
  const InventoryItemEntity* Find(InventoryItemType type) const;
  void Store(InventoryItemType type, int amount, bool notSynced);
  void KeepUnknownBalances(const std::string& fields);
  void InventoryChanged();
  static engine::Routine SyncInventory(engine::Ref<InventoryHelper> inventory);
  void StopWaitingSync();
  void RequestSync(void (InventoryHelper::*ended)());
  void SyncEnded() { _syncPending = false; }
  void ForceSyncEnded();

  InventoryDao _dao;
  std::vector<InventoryItemEntity> _items;  // what the table holds
  bool _syncPending = false;
  engine::RoutineHandle _sync;
  uint64_t _lastLogFrame = 0;
};

}  // namespace game
