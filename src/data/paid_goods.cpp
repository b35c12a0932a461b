#include "data/paid_goods.h"

#include <algorithm>
#include <string>

#include "data/database_manager.h"
#include "data/gifts.h"
#include "data/inventory_helper.h"
#include "data/inventory_item_type.h"
#include "data/keys.h"
#include "data/simple_db_property_dao.h"
#include "data/simple_sync_properties_dao.h"
#include "data/transaction.h"
#include "engine/format.h"

namespace game {

namespace {

std::string Unconfirmed() {
  return SimpleSyncPropertiesDAO::Instance()->Send(KeyPaidGoods).Value.value_or("");
}

// Appends to the unconfirmed goods.
void AddUnconfirmed(const Rewards& goods) {
  SimpleSyncPropertiesDAO::Instance()->UpdateOrCreateValueByKey(KeyPaidGoods, Unconfirmed() + AsText(goods),
                                                                false);
}

std::string UnorderedGoods() {
  return SimpleDbPropertyDao::Instance()->FindValueByKey(KeyUnorderedGoods).value_or("");
}

}  // namespace

void PaidGoods::Record(const Rewards& goods) {
  AddUnconfirmed(goods);
  SimpleDbPropertyDao& values = *SimpleDbPropertyDao::Instance();
  if (!values.KeyExists(KeyHasOrdered))
    values.UpdateOrCreateValueByKey(KeyUnorderedGoods, UnorderedGoods() + AsText(goods));
}

void PaidGoods::Confirm(const std::optional<std::string>& sent) {
  if (!sent) return;
  SimpleSyncPropertiesDAO& values = *SimpleSyncPropertiesDAO::Instance();
  const std::string unconfirmed = Unconfirmed();
  if (!unconfirmed.starts_with(*sent)) return;
  const std::string rest = unconfirmed.substr(sent->size());
  values.UpdateOrCreateValueByKey(KeyPaidGoods, rest, rest.empty());
}

// Counts the orders instead of setting a flag: an unchanged value isn't written, so a full disk would go
// unnoticed.
void PaidGoods::Order() {
  SimpleDbPropertyDao& values = *SimpleDbPropertyDao::Instance();
  const int before = engine::ToNumber<int>(values.FindValueByKey(KeyHasOrdered).value_or("")).value_or(0);
  values.UpdateOrCreateValueByKey(KeyHasOrdered, std::to_string(before + 1));
}

// Goods that are recorded under both keys, KeyPaidGoods and KeyUnorderedGoods, are returned only once.
Rewards PaidGoods::FindTransferable(bool isBeginner) {
  Rewards goods = ReadRewards(Unconfirmed());
  const Rewards unordered = isBeginner ? ReadRewards(UnorderedGoods()) : Rewards();
  for (const Reward& one : unordered)
    if (const auto same = std::ranges::find(goods, one); same != goods.end()) goods.erase(same);
  goods.insert(goods.end(), unordered.begin(), unordered.end());
  return goods;
}

void PaidGoods::Transfer(const Rewards& goods) {
  if (goods.empty()) return;
  Transaction changes(*DatabaseManager::Instance());
  AddUnconfirmed(goods);
  InventoryHelper::Instance()->SetUserType(UserType::USER_TYPE_PAID, true);
  Gifts::Claim(goods, false);
  changes.Commit();
}

void PaidGoods::Clear() {
  SimpleSyncPropertiesDAO::Instance()->DeleteByKey(KeyPaidGoods);
  SimpleDbPropertyDao::Instance()->DeleteByKey(KeyUnorderedGoods);
}

}  // namespace game
