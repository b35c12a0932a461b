// The goods that players get for their money.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "data/held_coins.h"
#include "data/offers.h"
#include "data/reward.h"

namespace game {

// Return the goods of an offer. Unlimited lives are counted in hours.
Rewards GoodsOf(const CoinData& pack);
Rewards GoodsOf(const BundlePackage& bundle);
// Returns the goods of a product, for a purchase that no dialog is waiting for. If both the shop and the coin
// store sell the product, returns the goods of the shop's pack. Returns nothing if the product isn't sold.
std::optional<Rewards> GoodsOf(std::string_view productId);

// Gives the player the goods and stores the purchase in one transaction. Throws if the purchase can't be
// stored. The returned coins still have to fly to the counter (Gifts::Claim).
HeldCoins GrantPurchase(const std::string& transactionId, const std::string& productId, const Rewards& goods);

// Returns the rank of the largest bundle that the player has ever bought; 0 if there is none.
int HighestBoughtPackageOrder();

}  // namespace game
