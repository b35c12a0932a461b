#include "store/sales_data.h"

#include "data/booster_catalogue.h"

namespace game {
namespace {

using Badge = BundlePackage::Badge;

std::string InDollars(std::string_view amount) { return "<size=78%>$</size> " + std::string(amount); }

}  // namespace

std::vector<InventoryItemType> BundlePackage::Items() const {
  const bool withLives = UnlimitedLivesDuration > 0;
  std::multimap<int, InventoryItemType> itemsByOrder;
  if (withLives) itemsByOrder.emplace(0, InventoryItemType::UnlimitedLife);
  for (const BoosterKind& booster : BoosterKinds())
    itemsByOrder.emplace(withLives ? booster.InBundles.OrderWithLives : booster.InBundles.Order,
                         booster.Type);
  std::vector<InventoryItemType> items;
  for (const auto& [order, type] : itemsByOrder) items.push_back(type);
  return items;
}

std::optional<std::string> SalesData::DefaultPriceInDollars(std::string_view productId) {
  const auto price = DefaultPrices.find(productId);
  if (price == DefaultPrices.end()) return {};
  return price->second.substr(price->second.rfind(' ') + 1);  // without the symbol (see InDollars)
}

Package SalesData::GetBoosterPackage(InventoryItemType type) {
  if (type == InventoryItemType::Extra5Moves) return Ego;
  if (const auto changed = ChangedBoosterPackages->find(type); changed != ChangedBoosterPackages->end())
    return changed->second;
  const BoosterKind* booster = FindBooster(type);
  return booster ? booster->Price : *OthersPackage;
}

engine::PerRun<std::vector<CoinData>> SalesData::Coins{std::vector<CoinData>{
    {"net.quintera.brisklet.1", 100, 0, 1},
    {"net.quintera.brisklet.5", 550, 0, 2},
    {"net.quintera.brisklet.10", 1200, 0, 3},
    {"net.quintera.brisklet.20", 2500, 0, 4},
    {"net.quintera.brisklet.50", 6500, 0, 5},
    {"net.quintera.brisklet.100", 14000, 0, 6},
}};

const std::vector<CoinData> SalesData::BundleCoins = {
    {"net.quintera.brisklet.2", 150, 0, 1},   {"net.quintera.brisklet.5", 500, 0, 2},
    {"net.quintera.brisklet.10", 1000, 0, 3}, {"net.quintera.brisklet.20", 2000, 0, 4},
    {"net.quintera.brisklet.40", 4000, 0, 5}, {"net.quintera.brisklet.80", 8000, 0, 6},
};

const std::vector<BundlePackage> SalesData::Bundles = {
    {"net.quintera.brisklet.bundle2", 1, 200, 1, 0, Badge::Sale},
    {"net.quintera.brisklet.bundle7", 2, 500, 1, 0, Badge::None},
    {"net.quintera.brisklet.bundle13", 3, 1000, 3, 0, Badge::MostPopular},
    {"net.quintera.brisklet.bundle25", 4, 2000, 5, 6, Badge::None},
    {"net.quintera.brisklet.bundle50", 5, 4000, 12, 12, Badge::None},
    {"net.quintera.brisklet.bundle100", 6, 8000, 25, 24, Badge::Best},
};

const std::array<std::string_view, 15> SalesData::ProductBundleIds = {
    "net.quintera.brisklet.1",        "net.quintera.brisklet.2",        "net.quintera.brisklet.5",
    "net.quintera.brisklet.10",       "net.quintera.brisklet.20",       "net.quintera.brisklet.40",
    "net.quintera.brisklet.50",       "net.quintera.brisklet.80",       "net.quintera.brisklet.100",
    "net.quintera.brisklet.bundle2",  "net.quintera.brisklet.bundle7",  "net.quintera.brisklet.bundle13",
    "net.quintera.brisklet.bundle25", "net.quintera.brisklet.bundle50", "net.quintera.brisklet.bundle100"};

const std::map<std::string_view, std::string> SalesData::DefaultPrices = {
    {"net.quintera.brisklet.1", InDollars("0.99")},
    {"net.quintera.brisklet.2", InDollars("1.99")},
    {"net.quintera.brisklet.5", InDollars("4.99")},
    {"net.quintera.brisklet.10", InDollars("9.99")},
    {"net.quintera.brisklet.20", InDollars("19.99")},
    {"net.quintera.brisklet.40", InDollars("39.99")},
    {"net.quintera.brisklet.50", InDollars("49.99")},
    {"net.quintera.brisklet.80", InDollars("79.99")},
    {"net.quintera.brisklet.100", InDollars("99.99")},
    {"net.quintera.brisklet.bundle2", InDollars("1.99")},
    {"net.quintera.brisklet.bundle7", InDollars("6.99")},
    {"net.quintera.brisklet.bundle13", InDollars("12.99")},
    {"net.quintera.brisklet.bundle25", InDollars("24.99")},
    {"net.quintera.brisklet.bundle50", InDollars("49.99")},
    {"net.quintera.brisklet.bundle100", InDollars("99.99")},
};

}  // namespace game
