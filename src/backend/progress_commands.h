// What the game server has to learn of the player's progress. Whatever it hasn't confirmed stays marked where
// it is stored, and goes out again with the next list.
#pragma once

#include <vector>

#include "backend/command.h"
#include "data/level_dao.h"
#include "data/simple_sync_properties_dao.h"
#include "wire/progress_messages.h"

namespace game {

// The results of levels that it doesn't have.
class SyncLevelCommand : public CommandOf<wire::MessageTypes::SYNC_LEVEL_MSG, wire::SyncLevelMessage> {
 public:
  bool IsValid() override;

 private:
  void Fill(Message& message) override;
  void PerformSuccessOperation(Reply&) override;

  std::vector<LevelEntity> _levels;
};

std::vector<wire::UserLevelProgressMetaData> LevelProgress(const std::vector<LevelEntity>& levels);

// All balances, when it doesn't have one of them.
class SyncInventoryCommand
    : public CommandOf<wire::MessageTypes::SYNC_INVENTORY_MSG, wire::SyncInventoryMessage,
                       wire::SyncInventoryResponseMessage> {
 public:
  // `onEnd` runs when the command is over, whatever became of it.
  explicit SyncInventoryCommand(const std::function<void()>& onEnd = {}) : _onEnd(onEnd, onEnd) {}
  bool IsValid() override;

 private:
  void Fill(Message& message) override;
  void PerformSuccessOperation(Reply& reply) override;

  wire::InventoryMetaData _sent;
  int _sentUnlimitedLife = 0;
  SimpleSyncPropertiesDAO::Sent _paidGoods;  // they are among the balances
  Callback<> _onEnd;
};

// A card of the daily bonus was picked.
class DailyClaimCommand : public CommandOf<wire::MessageTypes::DAILY_CLAIM_MSG, wire::DailyClaimMessage,
                                           wire::DailyClaimResponseMessage> {
 public:
  // Whether there is one to be claimed: the card may have found no room on the disk.
  bool IsValid() override;

 private:
  void Fill(Message& message) override;
  void PerformSuccessOperation(Reply& reply) override;
  void PerformFailureOperation() override;
};

}  // namespace game
