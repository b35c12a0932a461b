// A product that the app store sells for real money.
#pragma once

#include <string>

namespace game {

// A product as listed by the store.
struct BillingProduct {
  std::string Currency;    // as named by the store, such as "EUR"; may be empty
  std::string Identifier;  // "net.quintera.brisklet.bundle2"
  std::string Price;       // "0.99"
};

}  // namespace game
