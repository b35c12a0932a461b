// What the shop offers.
#pragma once

namespace game {

struct SalesData {
  // Reads the offers that an earlier run has got from the server.
  static void ReadSalesData() {}
  // Asks the server for new ones; they arrive later.
  static void RefreshFromBackend() {}
};

}  // namespace game
