#include "social/received_messages.h"

#include <string>

#include "data/database_manager.h"
#include "data/gifts.h"
#include "data/inventory_item_type.h"
#include "data/keys.h"
#include "data/simple_db_property_dao.h"
#include "data/transaction.h"

namespace game {
namespace {
// Maximum lengths of the stored list and of each id, in bytes. The list has room for about a hundred ids.
constexpr size_t MaxListLength = 2500, MaxIdLength = 100;
}  // namespace

// Adds the message to a stored list such as "|L1797987738422_10024|P1797987738422_10031|", unless the list
// contains it already. Returns whether the message is new.
bool ReceivedMessages::Add(Kind kind, std::string_view id) {
  if (id.empty()) return true;
  const std::string key = UserKey(KeyReceivedMessages);
  std::string list = SimpleDbPropertyDao::Instance()->FindValueByKey(key).value_or("|");
  const std::string entry = std::string(1, kind) + std::string(id.substr(0, MaxIdLength)) + "|";
  if (list.find("|" + entry) != list.npos) return false;
  list += entry;
  // Removes the oldest entries of a long list, up to the beginning of an entry.
  if (list.size() > MaxListLength) list.erase(0, list.find('|', list.size() - MaxListLength));
  SimpleDbPropertyDao::Instance()->UpdateOrCreateValueByKey(key, list);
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
