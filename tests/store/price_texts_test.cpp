// How prices are formatted for players and stored for the next run.
#include <gtest/gtest.h>

#include "data/player_data.h"
#include "engine/per_run.h"
#include "store/tessary_billing_helper.h"
#include "support/temporary_folder.h"

namespace game {
namespace {

TEST(PriceTextsTest, AreKeptForTheNextRun) {
  const struct {
    BillingProduct Product;
    const char* Text;
  } cases[] = {
      {{"usd", "net.One", "0.99"}, "<size=78%>$</size> 0.99"},
      {{"GBP", "net.two", "2"}, "<size=78%>£</size> 2"},
      {{"EUR", "net.three", "1.09"}, "1.09 <size=78%>€</size>"},
      {{"try", "net.four", "5"}, "5 <size=78%>TL</size>"},
      {{"jpy", "net.five", "120"}, "120<size=78%>jpy</size> "},
      {{"", "net.six", "7"}, "7"},
  };
  const ::support::TemporaryFolder folder;
  {
    const PlayerData data(folder.Path() / "game.db");
    std::vector<BillingProduct> listed;
    for (const auto& test : cases) listed.push_back(test.Product);
    TessaryBillingHelper::CachePrices(listed);
  }
  engine::ResetPerRun();
  const PlayerData data(folder.Path() / "game.db");
  for (const auto& test : cases)
    EXPECT_EQ(TessaryBillingHelper::GetCachedCostText(test.Product.Identifier), test.Text);
  EXPECT_EQ(TessaryBillingHelper::GetCachedCostText("NET.ONE"), cases[0].Text);
  EXPECT_FALSE(TessaryBillingHelper::GetCachedCostText("net.seven"));
}

}  // namespace
}  // namespace game
