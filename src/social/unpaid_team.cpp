#include "social/unpaid_team.h"

#include <string>

#include "data/database_manager.h"
#include "data/inventory_helper.h"
#include "data/inventory_item_type.h"
#include "data/keys.h"
#include "data/simple_db_property_dao.h"
#include "data/transaction.h"
#include "shell/log_manager.h"

namespace game {
namespace {
std::string PriceKey() { return UserKey(KeyPendingTeamPrice); }
}  // namespace

void UnpaidTeam::StorePrice(int price) {
  SimpleDbPropertyDao::Instance()->UpdateOrCreateValueByKey(PriceKey(), std::to_string(price));
}

void UnpaidTeam::Settle(bool isCreated) {
  const std::string key = PriceKey();
  const auto storedPrice = SimpleDbPropertyDao::Instance()->FindValueByKey(key);
  if (!storedPrice) return;
  Transaction payment(*DatabaseManager::Instance());
  SimpleDbPropertyDao::Instance()->DeleteByKey(key);
  if (isCreated) {
    const int price = NumberOrZero(storedPrice);
    // If the player no longer has enough coins, the team costs nothing, because it already exists.
    const bool isPaid =
        InventoryHelper::Instance()->SpendItemIfPossible(InventoryItemType::Coins, price, true);
    LogManager::Debug(LogTags::SocialTeamModule, "Spent {0} coins for team creation. Result: {1}", price,
                      isPaid);
  }
  payment.Commit();
}

}  // namespace game
