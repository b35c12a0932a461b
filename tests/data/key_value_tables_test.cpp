#include <gtest/gtest.h>

#include "data/database_manager.h"
#include "data/once_dao.h"
#include "data/simple_db_property_dao.h"
#include "data/simple_sync_properties_dao.h"

namespace game {
namespace {

struct KeyValueTables : testing::Test {
  DatabaseManager Database;
  SimpleDbPropertyDao Simple;
  OnceDAO Once;
  SimpleSyncPropertiesDAO Synced;
};

TEST_F(KeyValueTables, ReadingWithADefaultMakesTheKey) {
  EXPECT_EQ(Simple.FindValueByKey("empty", std::nullopt), std::nullopt);
  EXPECT_TRUE(Simple.KeyExists("empty"));
  EXPECT_EQ(Simple.FindValueByKey("empty", "late"), std::nullopt);

  EXPECT_EQ(Simple.FindValueByKey("key", "first"), "first");
  Simple.UpdateOrCreateValueByKey("key", "second");
  EXPECT_EQ(Simple.FindValueByKey("key", "first"), "second");
  EXPECT_EQ(Database.ExecuteQuery("select id, pvalue from simple_properties order by id"),
            (DataTable{{1, std::nullopt}, {2, "second"}}));
}

TEST_F(KeyValueTables, AMissingKeyCountsAsSynced) {
  EXPECT_TRUE(Synced.IsKeySynced("key"));
  EXPECT_EQ(Synced.FindValueByKey("key", "0", false), "0");
  EXPECT_FALSE(Synced.IsKeySynced("key"));
  Synced.UpdateOrCreateValueByKey("key", "1", true);
  EXPECT_TRUE(Synced.IsKeySynced("key"));
  EXPECT_EQ(Synced.FindValueByKey("key"), "1");
}

TEST_F(KeyValueTables, PrefixesIgnoreCaseAndTakeUnderscoresForAnyLetter) {
  for (const char* key : {"social_team_7", "SOCIAL_TEAM_8", "social-team-9", "JoinTeam"})
    Once.UpdateOrCreateValueByKey(key, 1);
  Once.RemoveAllStartingWith("social_team_");
  EXPECT_EQ(Database.ExecuteQuery("select pkey from once_operations"), (DataTable{{"JoinTeam"}}));
}

}  // namespace
}  // namespace game
