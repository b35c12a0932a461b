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

std::string UnconfirmedGoods() {
  return SimpleSyncPropertiesDAO::Instance()->GetUnsyncedValue(KeyUnconfirmedGoods).Value.value_or("");
}

// Appends to the stored list of purchased goods that the server hasn't confirmed yet.
void AddUnconfirmedGoods(const Rewards& goods) {
  SimpleSyncPropertiesDAO::Instance()->UpdateOrCreateValueByKey(KeyUnconfirmedGoods,
                                                                UnconfirmedGoods() + AsText(goods), false);
}

std::string GoodsWithoutOrder() {
  return SimpleDbPropertyDao::Instance()->FindValueByKey(KeyGoodsWithoutOrder).value_or("");
}

}  // namespace

void PaidGoods::Record(const Rewards& goods) {
  AddUnconfirmedGoods(goods);
  SimpleDbPropertyDao& values = *SimpleDbPropertyDao::Instance();
  if (!values.KeyExists(KeyStoreOrderCount))
    values.UpdateOrCreateValueByKey(KeyGoodsWithoutOrder, GoodsWithoutOrder() + AsText(goods));
}

void PaidGoods::Confirm(const std::optional<std::string>& sent) {
  if (!sent) return;
  SimpleSyncPropertiesDAO& values = *SimpleSyncPropertiesDAO::Instance();
  const std::string unconfirmed = UnconfirmedGoods();
  if (!unconfirmed.starts_with(*sent)) return;
  const std::string rest = unconfirmed.substr(sent->size());
  values.UpdateOrCreateValueByKey(KeyUnconfirmedGoods, rest, rest.empty());
}

// Stores a counter instead of a flag, because an unchanged flag wouldn't be written to the disk again. Each
// order has to write, so that a full disk is noticed before the player pays.
void PaidGoods::RecordOrder() {
  SimpleDbPropertyDao& values = *SimpleDbPropertyDao::Instance();
  const int before =
      engine::ToNumber<int>(values.FindValueByKey(KeyStoreOrderCount).value_or("")).value_or(0);
  values.UpdateOrCreateValueByKey(KeyStoreOrderCount, std::to_string(before + 1));
}

// Goods can be recorded under both KeyUnconfirmedGoods and KeyGoodsWithoutOrder, but are returned only once.
Rewards PaidGoods::FindTransferable(bool isBeginner) {
  Rewards goods = ParseStoredRewards(UnconfirmedGoods());
  const Rewards withoutOrder = isBeginner ? ParseStoredRewards(GoodsWithoutOrder()) : Rewards();
  for (const Reward& reward : withoutOrder)
    if (const auto same = std::ranges::find(goods, reward); same != goods.end()) goods.erase(same);
  goods.insert(goods.end(), withoutOrder.begin(), withoutOrder.end());
  return goods;
}

void PaidGoods::Transfer(const Rewards& goods) {
  if (goods.empty()) return;
  Transaction changes(*DatabaseManager::Instance());
  AddUnconfirmedGoods(goods);
  InventoryHelper::Instance()->SetUserType(UserType::USER_TYPE_PAID, true);
  Gifts::Claim(goods, false);
  changes.Commit();
}

void PaidGoods::Clear() {
  SimpleSyncPropertiesDAO::Instance()->DeleteByKey(KeyUnconfirmedGoods);
  SimpleDbPropertyDao::Instance()->DeleteByKey(KeyGoodsWithoutOrder);
}

}  // namespace game
