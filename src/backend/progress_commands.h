// Commands that send the player's progress to the game server. Anything that the server hasn't confirmed
// stays marked in the database, and is sent again later.
#pragma once

#include <vector>

#include "backend/command.h"
#include "data/level_dao.h"
#include "data/reward.h"
#include "wire/progress_messages.h"

namespace game {

// Sends level results that the server doesn't have.
class SyncLevelCommand : public CommandOf<wire::MessageTypes::SYNC_LEVEL_MSG, wire::SyncLevelMessage> {
 public:
  bool IsValid() override;

 private:
  void Fill(Message& message) override;
  void PerformSuccessOperation(Reply&) override;

  std::vector<LevelEntity> _levels;
};

std::vector<wire::UserLevelProgressMetaData> LevelProgress(const std::vector<LevelEntity>& levels);

// Sends all balances, unless the server already has them.
class SyncInventoryCommand
    : public CommandOf<wire::MessageTypes::SYNC_INVENTORY_MSG, wire::SyncInventoryMessage,
                       wire::SyncInventoryResponseMessage> {
 public:
  // `onEnd` is called when the command has ended, successfully or not.
  explicit SyncInventoryCommand(const std::function<void()>& onEnd = {}) : _onEnd(onEnd, onEnd) {}
  bool IsValid() override;

 private:
  void Fill(Message& message) override;
  void PerformSuccessOperation(Reply& reply) override;
  void StoreConfirmation() const;

  wire::InventoryMetaData _sent;
  int _sentUnlimitedLife = 0;
  Rewards _sentPaidGoods;  // purchased goods that are included in `_sent`
  Callback<> _onEnd;
};

// Reports that the player has picked a card of the daily bonus.
class DailyClaimCommand : public CommandOf<wire::MessageTypes::DAILY_CLAIM_MSG, wire::DailyClaimMessage,
                                           wire::DailyClaimResponseMessage> {
 public:
  // Whether there is a claim to report. If the disk was full, the claim couldn't be stored, and nothing is
  // sent.
  bool IsValid() override;

 private:
  void Fill(Message& message) override;
  void PerformSuccessOperation(Reply& reply) override;
  void PerformFailureOperation() override;
};

}  // namespace game
