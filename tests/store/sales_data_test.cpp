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
  const wire::RemoteSaleData catalogue{
      .version = 7,
      .purchases = {{"Life", 120, 5},
                    {"hammer", 1, 1},
                    {"Ego3", 350, 1},
                    {"Dice", 1, 1},
                    {"Bomb", -150, 3},
                    {"Rocket", 100, 0},
                    {"TeamCreate", 80, 0}},
      .coins = {{"three", 3, 900, 0}, {"one", 1, 100, 2}, {"bad", 2, -5, 0}, {}}};
  EXPECT_EQ(Respond(200, wire::Write(catalogue)), "0");
  for (int run = 0; run < 2; ++run, RestartGame()) {
    EXPECT_EQ(SalesData::Life->CostInCoins, 120);
    EXPECT_EQ((*SalesData::EgoSteps)[2].CostInCoins, 350);
    EXPECT_EQ((*SalesData::EgoSteps)[3].CostInCoins, 400);
    EXPECT_EQ(SalesData::GetBoosterPackage(Hammer).CostInCoins, 200);
    EXPECT_EQ(SalesData::GetBoosterPackage(Bomb).CostInCoins, 150);
    EXPECT_EQ(SalesData::GetBoosterPackage(Rocket).Count, 3);
    EXPECT_EQ(SalesData::TeamCreate->CostInCoins, 80) << "the number doesn't matter for this offer";
    ASSERT_EQ(SalesData::Coins->size(), 2u);
    EXPECT_EQ(SalesData::Coins->front().PackageName, "one");
  }
  EXPECT_EQ(Respond(204), "7");
  EXPECT_EQ(SalesData::Life->CostInCoins, 120);
}

TEST_F(SalesDataTest, AnInvalidCatalogueIsIgnored) {
  for (const char* answer : {"", "<html>"}) Respond(200, answer);
  EXPECT_FALSE(files.Exists(files.DataFolder() / "sales.dat"));
  engine::Files::Current().Write(files.DataFolder() / "sales.dat", "rubbish");
  RestartGame();
  EXPECT_EQ(SalesData::Version, 0);
  EXPECT_EQ(SalesData::Coins->size(), 6u);
}

}  // namespace
}  // namespace game
