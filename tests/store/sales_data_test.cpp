// Prices of the goods that the game sells, and how the game server updates them.
#include "store/sales_data.h"

#include <gtest/gtest.h>

#include "data/inventory_item_type.h"
#include "data/player_data.h"
#include "engine/files.h"
#include "engine/http.h"
#include "shell/addresses.h"
#include "wire/codec.h"

namespace game {
namespace {

using enum InventoryItemType;

struct SalesDataTest : testing::Test {
  SalesDataTest() { SetAddress("GameServer", "https://game.example/"); }
  ~SalesDataTest() override { engine::ResetPerRun(); }

  static void RestartGame() {
    engine::ResetPerRun();
    SetAddress("GameServer", "https://game.example/");
    SalesData::ReadSalesData();
  }
  // Makes the game request the catalogue, and responds. Returns the version number from the game's request.
  std::string Respond(int status, const std::string& body = {}) {
    SalesData::RefreshFromBackend();
    const std::string version = server.Requests().back().Request.Fields.at(0).Value;
    server.Respond(status, body);
    return version;
  }

  engine::MemoryFiles files;
  engine::FakeHttp server;
  PlayerData data;
};

TEST_F(SalesDataTest, EveryOfferForMoneyHasAPrice) {
  const auto expectPrice = [](const std::string& product) {
    EXPECT_TRUE(SalesData::DefaultPrices.contains(product)) << product;
    EXPECT_TRUE(std::ranges::count(SalesData::ProductBundleIds, product)) << product << " isn't requested";
  };
  for (const auto& pack : SalesData::BundleCoins) expectPrice(pack.PackageName);
  for (const auto& pack : *SalesData::Coins) expectPrice(pack.PackageName);
  for (const auto& bundle : SalesData::Bundles) expectPrice(bundle.BundleId);
}

TEST_F(SalesDataTest, TheServersCatalogueIsKeptForTheNextRun) {
  const int hammerPrice = SalesData::GetBoosterPackage(Hammer).CostInCoins;
  const int bombPrice = SalesData::GetBoosterPackage(Bomb).CostInCoins;
  const int rocketCount = SalesData::GetBoosterPackage(Rocket).Count;
  const int fourthEgoPrice = (*SalesData::EgoSteps)[3].CostInCoins;
  const wire::RemoteSaleData catalogue{
      .version = 7,
      .purchases = {{.Name = "Life", .Amount = 120, .Count = 5},
                    {.Name = "hammer", .Amount = 1, .Count = 1},  // unknown: names are case-sensitive
                    {.Name = "Ego3", .Amount = 350, .Count = 1},
                    {.Name = "Nothing", .Amount = 1, .Count = 1},   // unknown
                    {.Name = "Bomb", .Amount = -1, .Count = 3},     // invalid price
                    {.Name = "Rocket", .Amount = 100, .Count = 0},  // invalid number
                    {.Name = "TeamCreate", .Amount = 80, .Count = 0}},
      .coins = {{.Package = "three", .No = 3, .Amount = 900},
                {.Package = "one", .No = 1, .Amount = 100, .LifeTime = 2},
                {.Package = "bad", .No = 2, .Amount = -5},
                {}}};
  EXPECT_EQ(Respond(200, wire::Write(catalogue)), "0");
  for (int run = 0; run < 2; ++run, RestartGame()) {
    EXPECT_EQ(SalesData::Life->CostInCoins, 120);
    EXPECT_EQ((*SalesData::EgoSteps)[2].CostInCoins, 350);
    EXPECT_EQ((*SalesData::EgoSteps)[3].CostInCoins, fourthEgoPrice);
    EXPECT_EQ(SalesData::GetBoosterPackage(Hammer).CostInCoins, hammerPrice);
    EXPECT_EQ(SalesData::GetBoosterPackage(Bomb).CostInCoins, bombPrice);
    EXPECT_EQ(SalesData::GetBoosterPackage(Rocket).Count, rocketCount);
    EXPECT_EQ(SalesData::TeamCreate->CostInCoins, 80) << "the number doesn't matter for this offer";
    ASSERT_EQ(SalesData::Coins->size(), 2u);
    EXPECT_EQ(SalesData::Coins->front().PackageName, "one");
  }
  EXPECT_EQ(Respond(204), "7");
  EXPECT_EQ(SalesData::Life->CostInCoins, 120);
}

TEST_F(SalesDataTest, AnInvalidCatalogueIsIgnored) {
  const size_t packCount = SalesData::Coins->size();
  for (const char* answer : {"", "<html>"}) Respond(200, answer);
  EXPECT_FALSE(files.Exists(files.DataFolder() / "sales.dat"));
  engine::Files::Current().Write(files.DataFolder() / "sales.dat", "rubbish");
  RestartGame();
  EXPECT_EQ(SalesData::Version, 0);
  EXPECT_EQ(SalesData::Coins->size(), packCount);
}

}  // namespace
}  // namespace game
