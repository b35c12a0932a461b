// The whole progress at once, when device and game server don't have the same.
#pragma once

#include <vector>

#include "backend/command.h"
#include "data/level_dao.h"
#include "wire/progress_messages.h"

namespace game {

// The server decides whose progress goes on; this device then takes over what it says, all of it or nothing.
class SyncFullCommand : public CommandOf<wire::MessageTypes::SYNC_FULL_MSG, wire::SyncFullMessage,
                                         wire::SyncFullResponseMessage> {
 public:
  // `clientChosen`: this device's progress goes on.
  using Completion = Callback<bool /*success*/, bool /*clientChosen*/>;
  explicit SyncFullCommand(Completion onComplete = {}) : _onComplete(std::move(onComplete)) {}

  // Whether the server lacks anything of this device's progress.
  static bool IsItReallyNeeded();
  // The player has another account now: fetches its progress. When that fails, the game goes on and asks
  // anew.
  static void FetchAccount(Callback<> onEnd);

 private:
  void Fill(Message& message) override;
  void PerformSuccessOperation(Reply& reply) override;
  void FailedAndNoReply(bool) override { _onComplete(false, false); }

  void StoreLevels(const Reply& reply) const;
  // Whether the server has the balances that result.
  bool StoreBalances(const Reply& reply) const;

  std::vector<LevelEntity> _sentLevels;
  wire::InventoryMetaData _sentInventory;
  Completion _onComplete;
};

}  // namespace game
