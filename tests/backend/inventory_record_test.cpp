#include "backend/inventory_record.h"

#include <gtest/gtest.h>

#include <ostream>

#include "data/inventory_item_type.h"

namespace wire {

void PrintTo(const InventoryMetaData& balances, std::ostream* out) {
  *out << balances.coins << " coins, " << balances.hammer << " hammers, " << balances.life << " lives, "
       << balances.unlimitedLife << " s of unlimited lives, type " << balances.userType;
}
bool operator==(const InventoryMetaData& a, const InventoryMetaData& b) {
  return game::IsSame(a, b) && a.unlimitedLife == b.unlimitedLife;
}

}  // namespace wire

namespace game {
namespace {

using Balances = wire::InventoryMetaData;

TEST(InventoryRecord, MergesChangesByTheServerAndThePhone) {
  struct Case {
    const char* What;
    Balances Server;
    std::optional<Balances> ServerAdds;
    Balances Here, Agreed, Result;
    bool ShouldBeSent = true;
  } cases[] = {
      {.What = "nothing has happened here",
       .Server = {.coins = 70, .life = 4},
       .Here = {.coins = 50, .life = 5},
       .Agreed = {.coins = 50, .life = 5},
       .Result = {.coins = 70, .life = 4},
       .ShouldBeSent = false},
      {.What = "gained and spent on both sides",
       .Server = {.coins = 1100, .hammer = 2, .userType = 2},
       .Here = {.coins = 410, .hammer = 1, .userType = 1},
       .Agreed = {.coins = 500, .hammer = 0},
       .Result = {.coins = 1010, .hammer = 3, .userType = 3}},
      {.What = "the same coins spent twice",
       .Server = {.coins = 10},
       .Here = {.coins = 20},
       .Agreed = {.coins = 100},
       .Result = {.coins = 0}},
      {.What = "more than an integer can hold",
       .Server = {.coins = 2147483000},
       .Here = {.coins = 2147483000},
       .Agreed = {},
       .Result = {.coins = 2147483647}},
      {.What = "the server adds and subtracts",
       .Server = {.coins = 50, .hammer = 1, .unlimitedLife = 60},
       .ServerAdds = Balances{.coins = 25, .hammer = -3, .unlimitedLife = -90},
       .Here = {.coins = 900},
       .Agreed = {.coins = 900},
       .Result = {.coins = 75}},
      {.What = "unlimited lives that are running out",
       .Server = {.unlimitedLife = 1800},
       .Here = {.unlimitedLife = 1790},
       .Agreed = {.unlimitedLife = 1800},
       .Result = {.unlimitedLife = 1800},
       .ShouldBeSent = false},
      {.What = "another hour of unlimited lives on each side",
       .Server = {.unlimitedLife = 5400},
       .Here = {.unlimitedLife = 5400},
       .Agreed = {.unlimitedLife = 1800},
       .Result = {.unlimitedLife = 9000}},
      {.What = "won here while another phone was used",
       .Server = {.unlimitedLife = 600},
       .Here = {.unlimitedLife = 18000},
       .Agreed = {.unlimitedLife = 18000},
       .Result = {.unlimitedLife = 18000}},
      {.What = "bought here, and never sent",
       .Server = {.coins = 50},
       .Here = {.coins = 600, .userType = 1, .unlimitedLife = 3000},
       .Agreed = SubtractPurchases({.coins = 600, .userType = 1, .unlimitedLife = 3000},
                                   {{InventoryItemType::Coins, 500}, {InventoryItemType::UnlimitedLife, 1}}),
       .Result = {.coins = 550, .userType = 1, .unlimitedLife = 3000}},
  };
  for (const Case& one : cases) {
    SCOPED_TRACE(one.What);
    wire::SyncFullResponseMessage server{.inventory = one.Server};
    server.deltaInventory = one.ServerAdds;
    const MergedBalances sum = MergeBalances(server, one.Here, one.Agreed);
    EXPECT_EQ(sum.Balances, one.Result);
    EXPECT_EQ(sum.ShouldBeSent, one.ShouldBeSent);
  }
}

}  // namespace
}  // namespace game
