// What the player gets for money.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "data/held_coins.h"
#include "data/offers.h"
#include "data/reward.h"

namespace game {

// Unlimited lives are counted in hours.
Rewards GoodsOf(const CoinData& pack);
Rewards GoodsOf(const BundlePackage& bundle);
// For a purchase that no dialog waits for. The shop's own packs go before those of the coin store, which has
// some of the same products. None when nothing sells it.
std::optional<Rewards> GoodsOf(std::string_view productId);

// Gives the goods of a purchase and remembers it, all in one step or not at all. The player pays from now on,
// and the shop offers what suits that. The coins are to fly (Gifts::Claim). Throws when it can't be stored.
HeldCoins GivePurchase(const std::string& transactionId, const std::string& productId, const Rewards& goods);

// The rank of the best bundle that the player ever bought; 0 for none.
int HighestBoughtPackageOrder();

}  // namespace game
