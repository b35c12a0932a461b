// The forms of what is sold.
#pragma once

#include <string>
#include <vector>

namespace game {

enum class InventoryItemType : int;

// Paid with coins. For a reward, CostInCoins is what the player gets.
struct Package {
  int CostInCoins = 0;
  int Count = 0;
};

// A pack of coins, paid with money.
struct CoinData {
  std::string PackageName;  // the product's id in the store
  int CoinAmount = 0;
  int LifeTime = 0;  // hours of unlimited lives that come along
  int No = 0;        // its place among the packs, from 1
};

// Coins, boosters and for some of them unlimited lives, paid with money.
struct BundlePackage {
  enum class Badge { None, Sale, MostPopular, Best };

  std::string BundleId;  // the product's id in the store
  int Order = 0;         // its rank, from 1
  int Coins = 0;
  int BoosterCount = 0;            // of each kind
  int UnlimitedLivesDuration = 0;  // hours
  Badge CurrentBadge = Badge::None;

  // What comes along, in the order in which it is shown: UnlimitedLife for the hours above, and the boosters.
  std::vector<InventoryItemType> Items() const;
};

}  // namespace game
