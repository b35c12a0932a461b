// Catalogue of the goods that the game sells.
#pragma once

#include <array>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "data/offers.h"
#include "engine/per_run.h"
#include "wire/remote_data_messages.h"

namespace game {

// Catalogue of everything that the game sells. The game server can change the packs of coins in
// BuyCoinsDialog, and everything that is sold for coins.
struct SalesData {
  // Loads the catalogue that an earlier run has received from the server.
  static void ReadSalesData();
  // Requests a newer catalogue from the server. After the response or a failure, connects to the device's app
  // store.
  static void RefreshFromBackend();
  // Version of the current catalogue; 0 for the one that ships with the game.
  static inline engine::PerRun<int> Version{0};

  // --- Sold for coins ---

  using Price = engine::PerRun<Package>;
  // Prices of extra moves. Each further offer in the same level costs more, up to the last of these prices.
  static inline engine::PerRun<std::array<Package, 5>> EgoSteps{
      std::array<Package, 5>{{{100, 1}, {200, 1}, {300, 1}, {400, 1}, {500, 1}}}};
  static inline Price Ego{Package{100, 1}};
  // Price of a refill of all lives.
  static inline Price Life{Package{100, 5}};
  // Returns how many boosters of this type are sold together, and their price.
  static Package GetBoosterPackage(InventoryItemType type);
  // Booster packages that the server has changed.
  static inline engine::PerRun<std::map<InventoryItemType, Package>> ChangedBoosterPackages;
  static inline Price OthersPackage{Package{250, 3}};
  // In coins: the reward for giving a life to a teammate, the price of creating a team, and a prize from the
  // teams server.
  static inline Price SocialHelp{Package{1, 1}}, TeamCreate{Package{100, 1}}, TeamPrize{Package{100, 1}};

  // --- Sold for real money ---

  // Packs of coins in BuyCoinsDialog, smallest first. Empty if the server has removed all of them.
  static engine::PerRun<std::vector<CoinData>> Coins;
  // Offers in the shop (see BundleContent): a list of coin packs and a list of bundles, both cheapest first.
  // The coin packs differ from those in BuyCoinsDialog.
  static const std::vector<CoinData> BundleCoins;
  static const std::vector<BundlePackage> Bundles;
  // All products whose prices are requested from the store.
  static const std::array<std::string_view, 15> ProductBundleIds;
  // Prices that are shown until the store has sent its own.
  static const std::map<std::string_view, std::string> DefaultPrices;
  // Returns the default price as a number in dollars ("0.99"), or none if the product isn't sold.
  static std::optional<std::string> DefaultPriceInDollars(std::string_view productId);

 private:
  static void InitFromRemote(const wire::RemoteSaleData& data);
  static void SaveSalesData(const wire::RemoteSaleData& data);
};

}  // namespace game
