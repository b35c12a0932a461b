#include "social/received_messages.h"

#include <string>

#include "data/database_manager.h"
#include "data/gifts.h"
#include "data/inventory_item_type.h"
#include "data/keys.h"
#include "data/simple_db_property_dao.h"
#include "data/transaction.h"
#include "data/user_id_helper.h"

namespace game {
namespace {
// Maximum lengths of the stored list and of each id, in bytes. The list has room for about a hundred ids.
constexpr size_t MaxListLength = 2500, MaxIdLength = 100;
}  // namespace

bool ReceivedMessages::Add(Kind kind, std::string_view id) {
  if (id.empty()) return true;
  const std::string key = std::string(KeyReceivedMessages) + std::to_string(UserIdHelper::Instance()->UserId);
  std::string known = SimpleDbPropertyDao::Instance()->FindValueByKey(key).value_or("|");
  const std::string entry = std::string(1, kind) + std::string(id.substr(0, MaxIdLength)) + "|";
  if (known.find("|" + entry) != known.npos) return false;
  known += entry;
  if (known.size() > MaxListLength) known.erase(0, known.find('|', known.size() - MaxListLength));
  SimpleDbPropertyDao::Instance()->UpdateOrCreateValueByKey(key, known);
  return true;
}

HeldCoins ReceivedMessages::ClaimCoins(Kind kind, std::string_view id, int amount) {
  HeldCoins coins;
  Transaction changes(*DatabaseManager::Instance());
  if (Add(kind, id)) coins = Gifts::Claim({{InventoryItemType::Coins, amount}});
  changes.Commit();
  return coins;
}

}  // namespace game
