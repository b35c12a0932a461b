#include "data/level_helper.h"

#include <gtest/gtest.h>

#include "data/inventory_item_type.h"
#include "data/player_data.h"
#include "levels/level_record.h"

namespace game {
namespace {

struct Levels : testing::Test {
  PlayerData Data;
  LevelHelper& Results = Data.Levels;

  // Returns all rows of the table: level, score, stars, and whether the server knows the result.
  DataTable Stored() {
    return Data.Database.ExecuteQuery(
        "select levelNo, score, stars, synced from Levels order by levelNo, id");
  }
  int Stars() const { return Data.Inventory.GetItemAmount(InventoryItemType::Stars); }
};

TEST_F(Levels, KeepTheirBestResult) {
  EXPECT_EQ(Results.GetHighestLevelUserWon(), 0);
  EXPECT_FALSE(Results.GetLevelEntity(5).Id);
  Results.SaveOrUpdateLevel(5, 1000, 2);
  Results.SaveOrUpdateLevel(5, 800, 3);
  Results.MarkLevelsSynced(Results.GetUnSyncedLevels());
  Results.SaveOrUpdateLevel(5, 900, 1);
  EXPECT_EQ(Stored(), (DataTable{{5, 1000, 3, 1}}));
  Results.SaveOrUpdateLevel(6, 0, 0);
  EXPECT_EQ(Results.GetHighestLevelUserWon(), 6) << "a win without points must count, too";
}

TEST_F(Levels, LoseTheirStarsWhenThePlayerIsSetBack) {
  for (int level = 1; level <= 6; ++level) Results.SaveOrUpdateLevel(level, 100, 3);
  Data.Inventory.AddItemAmount(InventoryItemType::Stars, 6 * 3, false);
  Results.SetLevelNo(3);
  EXPECT_EQ(Stored(), (DataTable{{1, 100, 3, 0}, {2, 100, 3, 0}, {3, 0, 0, 0}}));
  EXPECT_EQ(Stars(), 2 * 3);
  EXPECT_EQ(Results.GetHighestLevelUserWon(), 3);

  for (int level : {-1, 0, 3, HighestPlayableLevel() + 2}) Results.SetLevelNo(level);  // without effect
  EXPECT_EQ(Stored().size(), 3u);
  Results.SetLevelNo(10);
  EXPECT_EQ(Stored().size(), 4u);
  EXPECT_EQ(Results.GetHighestLevelUserWon(), 10);
  EXPECT_EQ(Stars(), 2 * 3);
}

TEST_F(Levels, AreDeletedOnceTheServerHasThemExceptTheHighest) {
  for (int level = 1; level <= 8; ++level) Results.SaveOrUpdateLevel(level, 100, 1);
  const std::vector<LevelEntity> sent = Results.GetUnSyncedLevels();
  Results.SaveOrUpdateLevel(4, 200, 1);  // while the request is pending
  Results.MarkLevelsSynced({});
  EXPECT_EQ(Stored().size(), 8u);
  Results.MarkLevelsSynced(sent);
  EXPECT_EQ(Stored(), (DataTable{{4, 200, 1, 0}, {8, 100, 1, 1}}));
  EXPECT_EQ(Results.GetHighestLevelUserWon(), 8);
  EXPECT_TRUE(Results.AreThereUnSyncedLevelsCount());
}

}  // namespace
}  // namespace game
