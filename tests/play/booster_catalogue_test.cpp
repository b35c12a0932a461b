// Each booster in the catalogue must work in all parts of the game.
#include "data/booster_catalogue.h"

#include <gtest/gtest.h>

#include "backend/inventory_record.h"
#include "dialogs/booster_select_dialog.h"
#include "engine/format.h"
#include "engine/picture.h"
#include "engine/texts.h"
#include "play/booster_manager.h"
#include "store/purchased_goods.h"
#include "store/sales_data.h"
#include "support/board_fixture.h"
#include "wire/codec.h"

namespace game {
namespace {

// Expects that the number of boosters stays the same when the inventory is written for the server and read
// back.
void ExpectStoredByServer(PlayerData& data, const BoosterKind& booster, int amount) {
  data.Inventory.SetItemAmount(booster.Type, amount, true, false);
  auto stored = wire::Read<wire::InventoryMetaData>(wire::Write(CreateInventoryMetaData()));
  stored.unlimitedLife = 0;  // the server's value for "none"
  data.Inventory.Reset();
  data.Inventory.SyncInventoryFromBackend(stored, true);
  EXPECT_EQ(data.Inventory.GetItemAmount(booster.Type), amount);
}

void ExpectTextsAndPictures(const BoosterKind& booster) {
  for (const char* term : {booster.Name, booster.ShortName, booster.Benefit})
    EXPECT_TRUE(engine::HasTerm(term)) << term;
  for (const char* picture : {booster.Picture, booster.Icon, booster.Glow})
    EXPECT_TRUE(engine::Picture::Exists(picture)) << picture;
}

void ExpectInAllBundles(const BoosterKind& booster) {
  EXPECT_TRUE(booster.InBundles.Order && booster.InBundles.OrderWithLives && booster.InBundles.Scale > 0);
  for (const BundlePackage& bundle : SalesData::Bundles) {
    const Rewards goods = GoodsOf(bundle);
    EXPECT_TRUE(std::ranges::count(goods, Reward{booster.Type, bundle.BoosterCount})) << bundle.BundleId;
  }
}

// Expects that the booster's button is unlocked, and that using the booster changes a board.
void ExpectUsable(BoardFixture& bench, const BoosterKind& booster) {
  EXPECT_TRUE(engine::HasTerm(booster.Explanation)) << booster.Explanation;
  const std::string tutorial = engine::Format("Tutorial_{0:0000}", booster.UnlockLevel);
  EXPECT_TRUE(engine::HasTerm(tutorial) || engine::HasTerm(tutorial + "_1")) << tutorial;
  bench.Data().Inventory.SetItemAmount(booster.Type, 2, false, false);
  const std::string before = bench.Board();
  BoosterManager& boosters = *BoosterManager::Instance();
  ASSERT_TRUE(boosters.FindButton(booster.Type));
  boosters.ItemClicked(booster.Type);
  bench.Tap(1, 1);
  EXPECT_TRUE(
      bench.StepUntil([&] { return boosters.CurrentState() == BoosterManager::BoosterState::InGamePlay; }));
  bench.StepUntilSettled();
  EXPECT_NE(bench.Board(), before);
  EXPECT_EQ(bench.Data().Inventory.GetItemAmount(booster.Type), 1);
}

TEST(BoosterCatalogueTest, HasEverythingThatABoosterNeeds) {
  int amount = 3;
  for (const BoosterKind& booster : BoosterKinds()) {
    SCOPED_TRACE(Name(booster.Type));
    BoardFixture bench({.Board = "y r b y\nr b y r\ny y r b"});
    ExpectStoredByServer(bench.Data(), booster, ++amount);
    ExpectTextsAndPictures(booster);
    EXPECT_EQ(FindBoosterByPriceName(booster.PriceName), &booster);
    ExpectInAllBundles(booster);
    if (booster.IsPiece())
      EXPECT_TRUE(std::ranges::count(BoosterSelectDialog::BoosterTypes, booster.Type))
          << "can't be chosen before a level";
    else
      ExpectUsable(bench, booster);
  }
}

}  // namespace
}  // namespace game
