#include "backend/inventory_record.h"

#include <gtest/gtest.h>

#include <limits>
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

constexpr int MaxInt = std::numeric_limits<int>::max(), Hour = 3600;

TEST(InventoryRecord, MergesChangesByTheServerAndThePhone) {
  struct Case {
    const char* Name;
    Balances Server;
    std::optional<Balances> ServerDelta;
    Balances Local, Confirmed, Result;
    bool ShouldBeSent = true;
  } cases[] = {
      {.Name = "nothing has happened here",
       .Server = {.coins = 70, .life = 4},
       .Local = {.coins = 50, .life = 5},
       .Confirmed = {.coins = 50, .life = 5},
       .Result = {.coins = 70, .life = 4},
       .ShouldBeSent = false},
      {.Name = "gained and spent on both sides",
       .Server = {.coins = 1100, .hammer = 2, .userType = 2},
       .Local = {.coins = 500 - 90, .hammer = 1, .userType = 1},
       .Confirmed = {.coins = 500, .hammer = 0},
       .Result = {.coins = 1100 - 90, .hammer = 2 + 1, .userType = 2 | 1}},
      {.Name = "the same coins spent twice",
       .Server = {.coins = 10},
       .Local = {.coins = 20},
       .Confirmed = {.coins = 100},
       .Result = {.coins = 0}},
      {.Name = "more than an integer can hold",
       .Server = {.coins = MaxInt - 500, .unlimitedLife = MaxInt},
       .Local = {.coins = MaxInt - 500},
       .Confirmed = {},
       .Result = {.coins = MaxInt, .unlimitedLife = MaxInt}},
      {.Name = "the server adds and subtracts",
       .Server = {.coins = 50, .hammer = 1, .unlimitedLife = 60},
       .ServerDelta = Balances{.coins = 25, .hammer = -3, .unlimitedLife = -90},
       .Local = {.coins = 900},
       .Confirmed = {.coins = 900},
       .Result = {.coins = 75}},
      {.Name = "unlimited lives that are running out",
       .Server = {.unlimitedLife = 1800},
       .Local = {.unlimitedLife = 1790},
       .Confirmed = {.unlimitedLife = 1800},
       .Result = {.unlimitedLife = 1800},
       .ShouldBeSent = false},
      {.Name = "another hour of unlimited lives on each side",
       .Server = {.unlimitedLife = 1800 + Hour},
       .Local = {.unlimitedLife = 1800 + Hour},
       .Confirmed = {.unlimitedLife = 1800},
       .Result = {.unlimitedLife = 1800 + 2 * Hour}},
      {.Name = "won here while another phone was used",
       .Server = {.unlimitedLife = 600},
       .Local = {.unlimitedLife = 5 * Hour},
       .Confirmed = {.unlimitedLife = 5 * Hour},
       .Result = {.unlimitedLife = 5 * Hour}},
      {.Name = "bought here, and never sent",
       .Server = {.coins = 50},
       .Local = {.coins = 600, .userType = 1, .unlimitedLife = 3000},
       .Confirmed =
           SubtractPurchases({.coins = 600, .userType = 1, .unlimitedLife = 3000},
                             {{InventoryItemType::Coins, 500}, {InventoryItemType::UnlimitedLife, 1}}),
       .Result = {.coins = 50 + 500, .userType = 1, .unlimitedLife = 3000}},
  };
  for (const Case& test : cases) {
    SCOPED_TRACE(test.Name);
    wire::SyncFullResponseMessage server{.inventory = test.Server};
    server.deltaInventory = test.ServerDelta;
    const MergedBalances sum = MergeBalances(server, test.Local, test.Confirmed);
    EXPECT_EQ(sum.Balances, test.Result);
    EXPECT_EQ(sum.ShouldBeSent, test.ShouldBeSent);
  }
}

}  // namespace
}  // namespace game
