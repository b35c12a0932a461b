// Everything that the game sells.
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

// What is paid with coins, and the packs of the coin store, can be changed by the game server.
struct SalesData {
  // Takes over the catalogue that an earlier run has got from the server.
  static void ReadSalesData();
  // Asks the server for a newer one, and starts the device's store once that has ended.
  static void RefreshFromBackend();
  // The version in use; 0 for the one that ships with the game.
  static inline engine::PerRun<int> Version{0};

  // --- For coins ---

  using Price = engine::PerRun<Package>;
  // More moves: the price rises with each offer in a level, and stays at the last one.
  static inline engine::PerRun<std::array<Package, 5>> EgoSteps{
      std::array<Package, 5>{{{100, 1}, {200, 1}, {300, 1}, {400, 1}, {500, 1}}}};
  static inline Price Ego{Package{100, 1}};
  // All lives at once.
  static inline Price Life{Package{100, 5}};
  // Several boosters of one kind.
  static Package GetBoosterPackage(InventoryItemType type);
  // Where the server has set a price of its own.
  static inline engine::PerRun<std::map<InventoryItemType, Package>> ChangedBoosterPackages;
  static inline Price OthersPackage{Package{250, 3}};
  // What a life for a team mate brings, what a new team costs, and what the teams server gives as a prize.
  static inline Price SocialHelp{Package{1, 1}}, TeamCreate{Package{100, 1}}, TeamPrize{Package{100, 1}};

  // --- For money ---

  // The packs of the coin store, in their order. The server may leave none.
  static engine::PerRun<std::vector<CoinData>> Coins;
  // What the shop shows: its own packs, and the bundles by rank.
  static const std::vector<CoinData> BundleCoins;
  static const std::vector<BundlePackage> Bundles;
  // Every product that the store is asked about.
  static const std::array<std::string_view, 15> ProductBundleIds;
  // What each of them costs as long as the store hasn't told it.
  static const std::map<std::string_view, std::string> DefaultPrices;

 private:
  static void InitFromRemote(const wire::RemoteSaleData& data);
  static void SaveSalesData(const wire::RemoteSaleData& data);
};

}  // namespace game
