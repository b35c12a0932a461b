#include "backend/progress_commands.h"

#include "backend/inventory_record.h"
#include "backend/server_value.h"
#include "data/daily_bonus_helper.h"
#include "data/database_manager.h"
#include "data/inventory_helper.h"
#include "data/inventory_item_type.h"
#include "data/keys.h"
#include "data/level_helper.h"
#include "data/life_status_helper.h"
#include "data/paid_goods.h"
#include "data/tessary_date_time.h"
#include "data/transaction.h"
#include "data/user_id_helper.h"

namespace game {
namespace {

int UnlimitedLife() { return InventoryHelper::Instance()->GetItemAmount(InventoryItemType::UnlimitedLife); }

// Sends the level at which the level chest was last opened.
class SyncChestCommand : public ValueCommand<wire::MessageTypes::SYNC_CHEST_MSG, wire::SyncChestMessage> {
  using ValueCommand::ValueCommand;
  void Write(Message& message, const std::string& level) override {
    message.chests.emplace().tavoChest = NumberOrZero(level);
  }
};
const ServerValue chest = ServerValue::SentBy<SyncChestCommand>(KeyTavoChest);

// Whether this device has the account's complete progress. If not, no progress may be sent, because the
// server would take it for the complete progress.
bool HasReceivedProgress() { return !UserIdHelper::Instance()->IsProgressMissing(); }

}  // namespace

// --- Levels ---

bool SyncLevelCommand::IsValid() {
  return LevelHelper::Instance()->AreThereUnSyncedLevelsCount() && HasReceivedProgress();
}

void SyncLevelCommand::Fill(Message& message) {
  _levels = LevelHelper::Instance()->GetUnSyncedLevels();
  message.progress = LevelProgress(_levels);
}

void SyncLevelCommand::PerformSuccessOperation(Reply&) { LevelHelper::Instance()->MarkLevelsSynced(_levels); }

std::vector<wire::UserLevelProgressMetaData> LevelProgress(const std::vector<LevelEntity>& levels) {
  std::vector<wire::UserLevelProgressMetaData> progress;
  for (const LevelEntity& level : levels) progress.push_back({level.LevelNo, level.Score, level.Stars, {}});
  return progress;
}

// --- Balances ---

bool SyncInventoryCommand::IsValid() {
  return InventoryHelper::Instance()->AreThereUnsyncedItems() && HasReceivedProgress();
}

void SyncInventoryCommand::Fill(Message& message) {
  message.inventory = _sent = CreateInventoryMetaData();
  StoreSentBalances(_sent);
  _sentUnlimitedLife = UnlimitedLife();
  _sentPaidGoods = PaidGoods::Unconfirmed();
}

void SyncInventoryCommand::StoreConfirmation() const {
  Transaction changes(*DatabaseManager::Instance());
  StoreConfirmedBalances(_sent);
  PaidGoods::Confirm(_sentPaidGoods);
  changes.Commit();
}

// Updates the remaining time of unlimited lives, unless the player has gained some since the request was
// sent. If any balance has changed since then, all balances stay marked, so that they are sent again.
void SyncInventoryCommand::PerformSuccessOperation(Reply& reply) {
  StoreConfirmation();
  if (IsOutdated()) return;
  TessaryDateTime::UpdateServerTimeAndResetEarnedLifeCount(reply.serverTime, {});
  if (UnlimitedLife() != _sentUnlimitedLife) return;
  if (reply.unlimitedLife > 0 || _sentUnlimitedLife > 0)
    LifeStatusHelper::Instance()->UpdateUnlimitedLifeFromBackend(reply.unlimitedLife, false);
  if (IsSame(CreateInventoryMetaData(), _sent)) InventoryHelper::Instance()->MarkInventoriesAsSynced();
}

// --- Daily bonus ---

bool DailyClaimCommand::IsValid() { return DailyBonusHelper::Instance()->IsDailyBonusWaitingForClaim(); }

void DailyClaimCommand::Fill(Message& message) {
  message.duration = DailyBonusHelper::Instance()->GetClaimDuration();
}

void DailyClaimCommand::PerformSuccessOperation(Reply& reply) {
  DailyBonusHelper::Instance()->ClaimDailyBonus(reply.dailyBonus == 1);
}

// Treats a rejected claim as confirmed. Without this, the game would send the claim again and again, and the
// player would never get another bonus. If no valid reply arrives, the claim stays pending.
void DailyClaimCommand::PerformFailureOperation() { DailyBonusHelper::Instance()->ClaimDailyBonus(false); }

}  // namespace game
