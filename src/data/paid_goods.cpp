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

namespace game {

namespace {

std::string UnconfirmedText() {
  return SimpleSyncPropertiesDAO::Instance()->GetUnsyncedValue(KeyUnconfirmedGoods).Value.value_or("");
}

// Appends to the stored list of purchased goods that the server hasn't confirmed yet.
void AddUnconfirmedGoods(const Rewards& goods) {
  SimpleSyncPropertiesDAO::Instance()->UpdateOrCreateValueByKey(KeyUnconfirmedGoods,
                                                                UnconfirmedText() + AsText(goods), false);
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

Rewards PaidGoods::Unconfirmed() { return ParseStoredRewards(UnconfirmedText()); }

// Goods bought since the request was sent have been appended to the stored list.
void PaidGoods::Confirm(const Rewards& sent) {
  const std::string unconfirmed = UnconfirmedText(), confirmed = AsText(sent);
  if (confirmed.empty() || !unconfirmed.starts_with(confirmed)) return;
  const std::string boughtSince = unconfirmed.substr(confirmed.size());
  const bool synced = boughtSince.empty();
  SimpleSyncPropertiesDAO::Instance()->UpdateOrCreateValueByKey(KeyUnconfirmedGoods, boughtSince, synced);
}

// Stores a counter instead of a flag, because an unchanged flag wouldn't be written to the disk again. Each
// order has to write, so that a full disk is noticed before the player pays.
void PaidGoods::RecordOrder() {
  SimpleDbPropertyDao& values = *SimpleDbPropertyDao::Instance();
  const int previousOrders = NumberOrZero(values.FindValueByKey(KeyStoreOrderCount));
  values.UpdateOrCreateValueByKey(KeyStoreOrderCount, std::to_string(previousOrders + 1));
}

Rewards PaidGoods::FindTransferable(bool isBeginner) {
  Rewards goods = Unconfirmed();
  if (!isBeginner) return goods;
  // A beginner who got goods without ordering them has probably reinstalled the game. They ordered the goods
  // with their old account, so they keep them when they return to it, even if the server has confirmed them
  // for the new account. Goods that are also recorded as unconfirmed are returned only once.
  const Rewards withoutOrder = ParseStoredRewards(GoodsWithoutOrder());
  for (const Reward& reward : withoutOrder)
    if (const auto duplicate = std::ranges::find(goods, reward); duplicate != goods.end())
      goods.erase(duplicate);
  goods.insert(goods.end(), withoutOrder.begin(), withoutOrder.end());
  return goods;
}

void PaidGoods::Transfer(const Rewards& goods) {
  if (goods.empty()) return;
  Transaction changes(*DatabaseManager::Instance());
  AddUnconfirmedGoods(goods);
  InventoryHelper::Instance()->SetUserType(UserType::USER_TYPE_PAID, true);
  constexpr bool syncNow = false;
  Gifts::Claim(goods, syncNow);
  changes.Commit();
}

void PaidGoods::Clear() {
  SimpleSyncPropertiesDAO::Instance()->DeleteByKey(KeyUnconfirmedGoods);
  SimpleDbPropertyDao::Instance()->DeleteByKey(KeyGoodsWithoutOrder);
}

}  // namespace game
