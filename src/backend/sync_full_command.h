// The whole progress at once, when device and game server don't have the same.
#pragma once

#include <optional>
#include <vector>

#include "backend/command.h"
#include "backend/inventory_record.h"
#include "backend/server_counter.h"
#include "data/level_dao.h"
#include "data/simple_sync_properties_dao.h"
#include "engine/routine.h"

namespace game {

// The server decides whose progress goes on; this device then takes over what it says, all of it or nothing.
class SyncFullCommand : public CommandOf<wire::MessageTypes::SYNC_FULL_MSG, wire::SyncFullMessage,
                                         wire::SyncFullResponseMessage> {
 public:
  // `clientChosen`: this device's progress goes on, or the account's is the same.
  using Completion = Callback<bool /*success*/, bool /*clientChosen*/>;
  // `number`: the server's before this; 0 when it isn't known.
  explicit SyncFullCommand(Completion onComplete = {}, Standing standing = Standing::Newest, int number = 0)
      : _standing(standing), _number(number), _onComplete(std::move(onComplete)) {}

  // Sends it as soon as the device has caught up with answers that got lost; without `always`, only when the
  // server was put back to a backup. All who play go this way; only a login, before which there was no
  // account, sends the command itself.
  static void Synchronise(Completion onComplete, bool always = true);
  // Whether it is one of the commands that Synchronise sends. When one is refused, another try is no help.
  static bool IsStep(const Command& command);
  // The server has lost what it was told of the levels, balances and other values here, or never was told.
  static void MarkAllUntold();
  // Whether the server lacks anything of this device's progress.
  static bool IsItReallyNeeded();
  // Before the player leaves the account: tells the server all that it lacks, and hears whether it has it.
  // With `always`, it is asked also when it lacks nothing: it may have been put back to a backup.
  static void TellAll(Callback<bool> onEnd, bool always = true);
  // The player has another account now: fetches its progress. When that fails, the game goes on and asks
  // anew. The server may also deny the account: then the player has gone back to another one, and `stays` is
  // false.
  static void FetchAccount(Callback<bool /*stays*/> onEnd);

 private:
  void Fill(Message& message) override;
  void PerformSuccessOperation(Reply& reply) override;
  void FailedAndNoReply(bool mayHaveArrived) override;

  static engine::Routine TellRest(Callback<bool> onEnd);
  std::optional<wire::InventoryMetaData> Agreed(const Reply& reply, bool isPutBack) const;
  void StoreLevels(const Reply& reply, bool isPutBack) const;
  void StoreBalances(const Reply& reply, const AddedUp& sum) const;

  const Standing _standing;
  const int _number;
  std::vector<LevelEntity> _sentLevels;
  wire::InventoryMetaData _sent;
  SimpleSyncPropertiesDAO::Sent _sentPaidGoods;
  Completion _onComplete;
};

}  // namespace game
