#include "store/purchased_goods.h"

#include <algorithm>

#include "data/database_manager.h"
#include "data/gifts.h"
#include "data/inventory_helper.h"
#include "data/inventory_item_type.h"
#include "data/keys.h"
#include "data/paid_goods.h"
#include "data/simple_db_property_dao.h"
#include "data/transaction.h"
#include "data/transactions_completed.h"
#include "store/sales_data.h"

namespace game {
namespace {

const BundlePackage* FindBundle(std::string_view productId) {
  const auto found = std::ranges::find(SalesData::Bundles, productId, &BundlePackage::BundleId);
  return found == SalesData::Bundles.end() ? nullptr : &*found;
}

const CoinData* FindPack(const std::vector<CoinData>& packs, std::string_view productId) {
  const auto found = std::ranges::find(packs, productId, &CoinData::PackageName);
  return found == packs.end() ? nullptr : &*found;
}

void UpdateHighestBoughtPackage(std::string_view productId) {
  const BundlePackage* bundle = FindBundle(productId);
  if (bundle && bundle->Order > HighestBoughtPackageOrder())
    SimpleDbPropertyDao::Instance()->UpdateOrCreateValueByKey(KeyHighestBoughtPackage, bundle->BundleId);
}

}  // namespace

Rewards GoodsOf(const CoinData& pack) {
  Rewards goods = {{InventoryItemType::Coins, pack.CoinAmount}};
  if (pack.LifeTime > 0) goods.push_back({InventoryItemType::UnlimitedLife, pack.LifeTime});
  return goods;
}

Rewards GoodsOf(const BundlePackage& bundle) {
  Rewards goods = {{InventoryItemType::Coins, bundle.Coins}};
  for (const InventoryItemType type : bundle.Items())
    goods.push_back({type, type == InventoryItemType::UnlimitedLife ? bundle.UnlimitedLivesDuration
                                                                    : bundle.BoosterCount});
  return goods;
}

std::optional<Rewards> GoodsOf(std::string_view productId) {
  if (const CoinData* pack = FindPack(SalesData::BundleCoins, productId)) return GoodsOf(*pack);
  if (const BundlePackage* bundle = FindBundle(productId)) return GoodsOf(*bundle);
  if (const CoinData* pack = FindPack(*SalesData::Coins, productId)) return GoodsOf(*pack);
  return {};
}

HeldCoins GrantPurchase(const std::string& transactionId, const std::string& productId,
                        const Rewards& goods) {
  Transaction purchase(*DatabaseManager::Instance());
  TransactionsCompleted::Instance()->Add(transactionId, productId);
  InventoryHelper::Instance()->SetUserType(UserType::USER_TYPE_PAID, true);
  UpdateHighestBoughtPackage(productId);
  PaidGoods::Record(goods);
  HeldCoins coins = Gifts::Claim(goods);
  purchase.Commit();
  return coins;
}

int HighestBoughtPackageOrder() {
  const auto stored = SimpleDbPropertyDao::Instance()->FindValueByKey(KeyHighestBoughtPackage);
  const BundlePackage* bundle = FindBundle(stored.value_or(""));
  return bundle ? bundle->Order : 0;
}

}  // namespace game
