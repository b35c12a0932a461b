// Purchases.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/per_run.h"
#include "store/billing_product.h"

namespace game {

struct TessaryBillingHelper {
  // One waits for its result.
  static inline engine::PerRun<bool> PurchaseInProgress{false};
  // An earlier one has arrived while nobody waited for it; the map tells the player.
  static inline engine::PerRun<bool> RetryAppliedWithoutAnyAction{false};

  // --- Prices as players read them, with the currency smaller than the number ---

  static std::string CreatePriceText(const BillingProduct& product);
  // Keeps the prices of all these products, so that later runs can show them before the store answers.
  static void CachePrices(const std::vector<BillingProduct>& products);
  // The price that was kept last; none for a product that the store never listed.
  static std::optional<std::string> GetCachedCostText(std::string_view identifier);
};

}  // namespace game
