// Finds out which goods belong to a purchase, and gives them to the player.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "data/held_coins.h"
#include "data/offers.h"
#include "data/reward.h"

namespace game {

// Return what the player gets when they buy this offer. Unlimited lives are counted in hours.
Rewards GoodsOf(const CoinData& pack);
Rewards GoodsOf(const BundlePackage& bundle);
// Returns what the player gets when they buy this product; empty if the game doesn't sell it. If a pack of
// coins is sold both in the shop (BundleContent) and in BuyCoinsDialog, returns the contents of the shop's
// pack.
std::optional<Rewards> GoodsOf(std::string_view productId);

// Gives the player the goods and stores the purchase in one transaction. Throws if the purchase can't be
// stored. The returned coins still have to fly to the coin counter (Gifts::Claim).
HeldCoins GrantPurchase(const std::string& transactionId, const std::string& productId, const Rewards& goods);

// Returns the rank of the largest bundle that the player has ever bought; 0 if there is none.
int HighestBoughtPackageOrder();

}  // namespace game
