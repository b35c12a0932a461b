// What the store sells for money.
#pragma once

#include <string>

namespace game {

// One product as the store lists it.
struct BillingProduct {
  std::string Currency;    // as the store names it, "EUR"; may be empty
  std::string Identifier;  // "net.quintera.brisklet.bundle2"
  std::string Price;       // "0.99"
};

}  // namespace game
