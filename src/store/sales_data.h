// What the shop offers, and what is sold for coins.
#pragma once

#include <array>

#include "data/inventory_item_type.h"
#include "engine/per_run.h"

namespace game {

struct Package {
  int CostInCoins = 0;
  int Count = 0;
};

struct SalesData {
  // Reads the offers that an earlier run has got from the server.
  static void ReadSalesData() {}
  // Asks the server for new ones; they arrive later.
  static void RefreshFromBackend() {}

  // More moves: the price rises with each offer in a level, and stays at the last one.
  static inline engine::PerRun<std::array<Package, 5>> EgoSteps{
      std::array<Package, 5>{{{100, 1}, {200, 1}, {300, 1}, {400, 1}, {500, 1}}}};
  // All lives at once.
  static inline engine::PerRun<Package> Life{Package{100, 5}};
  // What a life for a team mate brings, what a new team costs, and what the teams server gives as a prize.
  static inline engine::PerRun<Package> SocialHelp{Package{1, 1}}, TeamCreate{Package{100, 1}},
      TeamPrize{Package{100, 1}};
  // Several boosters of one kind.
  static Package GetBoosterPackage(InventoryItemType type);
};

}  // namespace game
