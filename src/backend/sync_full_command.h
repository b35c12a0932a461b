// Synchronises the complete progress if this device and the game server differ.
#pragma once

#include <optional>
#include <vector>

#include "backend/command.h"
#include "backend/inventory_record.h"
#include "backend/server_counter.h"
#include "data/level_dao.h"
#include "engine/routine.h"

namespace game {

// Synchronises the player's complete progress. The server decides which progress is kept. This device then
// adopts the response, completely or not at all.
class SyncFullCommand : public CommandOf<wire::MessageTypes::SYNC_FULL_MSG, wire::SyncFullMessage,
                                         wire::SyncFullResponseMessage> {
 public:
  // `clientChosen`: this device's progress was kept, or the server's is the same.
  using CompletionCallback = Callback<bool /*success*/, bool /*clientChosen*/>;
  // `number`: the server's change counter before this command; 0 if unknown.
  explicit SyncFullCommand(CompletionCallback onComplete = {}, SyncState syncState = SyncState::UpToDate,
                           int number = 0)
      : _syncState(syncState), _number(number), _onComplete(std::move(onComplete)) {}

  // Updates this device's copy of the server's change counter, in case a response was lost. Then
  // synchronises. If `force` is false, synchronises only if the server was restored from a backup. Except
  // during a login, always use this function instead of sending the command directly.
  static void Synchronise(CompletionCallback onComplete, bool force = true);
  // Whether the command is one of those that Synchronise sends. If the server rejects such a command,
  // synchronising again wouldn't help.
  static bool IsSyncCommand(const Command& command);
  // Marks all levels, balances and other values as unknown to the server.
  static void MarkAllUnsynced();
  // Whether the server lacks any of this device's progress.
  static bool IsItReallyNeeded();
  // Called before the player leaves the account. Sends everything that the server lacks, and reports whether
  // the server now has it. `force`: contacts the server even if nothing is missing, in case it was restored
  // from a backup.
  static void SendAllProgress(Callback<bool> onEnd, bool force = true);
  // Called after a switch to another account. Fetches the account's progress. If that fails, the game
  // continues and tries again later. `stays`: whether the player is still signed in to the account; false if
  // the server has rejected it.
  static void FetchAccountProgress(Callback<bool /*stays*/> onEnd);

 private:
  void Fill(Message& message) override;
  void PerformSuccessOperation(Reply& reply) override;
  void FailedAndNoReply(bool mayHaveArrived) override;

  static engine::Routine SendRemainingProgress(Callback<bool> onEnd);
  bool HasServerLostProgress(const Reply& reply) const;
  std::optional<wire::InventoryMetaData> MergeBase(const Reply& reply, bool isServerRestored) const;
  void StoreProgress(const Reply& reply, const MergedBalances& merged, bool isServerRestored) const;
  void StoreLevels(const Reply& reply, bool isServerRestored) const;
  void StoreBalances(const Reply& reply, const MergedBalances& merged) const;

  const SyncState _syncState;
  const int _number;  // the server's change counter before this command
  std::vector<LevelEntity> _sentLevels;
  wire::InventoryMetaData _sent;
  Rewards _sentPaidGoods;
  CompletionCallback _onComplete;
};

}  // namespace game
