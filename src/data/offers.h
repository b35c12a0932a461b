// Goods that players can buy. Items cost coins; packs of coins and bundles cost real money.
#pragma once

#include <string>
#include <vector>

namespace game {

enum class InventoryItemType : int;

// A number of items that are sold together for coins. In prizes such as SalesData::TeamPrize, CostInCoins is
// the number of coins that the player wins.
struct Package {
  int CostInCoins = 0;
  int Count = 0;
};

// A pack of coins that is sold for real money.
struct CoinData {
  std::string PackageName;  // product id in the store
  int CoinAmount = 0;
  int LifeTime = 0;  // hours of unlimited lives that are included
  int No = 0;        // position among the packs in the shop, from 1
};

// A bundle of coins, boosters and sometimes unlimited lives that is sold for real money.
struct BundlePackage {
  enum class Badge { None, Sale, MostPopular, Best };

  std::string BundleId;  // product id in the store
  int Order = 0;         // position among the bundles, from 1
  int Coins = 0;
  int BoosterCount = 0;            // number of boosters of each type
  int UnlimitedLivesDuration = 0;  // hours
  Badge CurrentBadge = Badge::None;

  // Returns the contents besides the coins, in display order: UnlimitedLife (if included) and the boosters.
  std::vector<InventoryItemType> Items() const;
};

}  // namespace game
