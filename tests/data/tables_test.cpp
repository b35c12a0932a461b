#include <gtest/gtest.h>

#include "data/database_manager.h"
#include "data/event_dao.h"
#include "data/fast_properties_helper.h"
#include "data/keys.h"
#include "data/once_dao.h"
#include "data/server_info_data_helper.h"
#include "data/simple_db_property_dao.h"
#include "data/simple_sync_properties_dao.h"
#include "data/user_settings.h"
#include "engine/texts.h"
#include "wire/session_messages.h"

namespace game {
namespace {

struct Tables : testing::Test {
  DatabaseManager Database;
  SimpleDbPropertyDao Simple;
  OnceDAO Once;
  SimpleSyncPropertiesDAO Synced;
};

TEST_F(Tables, CreateAKeyThatIsReadWithADefault) {
  EXPECT_EQ(Simple.FindValueByKey("empty", std::nullopt), std::nullopt);
  EXPECT_TRUE(Simple.KeyExists("empty"));
  EXPECT_EQ(Simple.FindValueByKey("empty", "late"), std::nullopt);

  EXPECT_EQ(Simple.FindValueByKey("key", "first"), "first");
  Simple.UpdateOrCreateValueByKey("key", "second");
  EXPECT_EQ(Simple.FindValueByKey("key", "first"), "second");
  EXPECT_EQ(Database.ExecuteQuery("select id, pvalue from simple_properties order by id"),
            (DataTable{{1, std::nullopt}, {2, "second"}}));
}

TEST_F(Tables, TreatMissingKeysAsSynced) {
  EXPECT_TRUE(Synced.IsKeySynced("key"));
  EXPECT_EQ(Synced.FindValueByKey("key", "0", false), "0");
  EXPECT_FALSE(Synced.IsKeySynced("key"));
  Synced.UpdateOrCreateValueByKey("key", "1", true);
  EXPECT_TRUE(Synced.IsKeySynced("key"));
  EXPECT_EQ(Synced.FindValueByKey("key"), "1");
}

TEST_F(Tables, IgnoreCaseInPrefixesAndTreatUnderscoresAsWildcards) {
  for (const char* key : {"social_team_7", "SOCIAL_TEAM_8", "social-team-9", "JoinTeam"})
    Once.UpdateOrCreateValueByKey(key, 1);
  Once.RemoveAllStartingWith("social_team_");
  EXPECT_EQ(Database.ExecuteQuery("select pkey from once_operations"), (DataTable{{"JoinTeam"}}));
}

TEST_F(Tables, StoreFastPropertiesWhenTheyChange) {
  FastPropertiesHelper fast;
  EXPECT_EQ(fast.SyncId(), 0);
  EXPECT_FALSE(fast.IsInSocialTeam());
  EXPECT_EQ(Simple.FindValueByKey(KeyIsInSocialTeam), "0");
  fast.SetSyncId(7);
  fast.SetIsInSocialTeam(true);
  constexpr int64_t after2038 = 2'200'000'000;  // doesn't fit into 32 bits
  fast.UpdateAskLifeAvailableTime(after2038);
  EXPECT_EQ(fast.GetAskLifeAvailableTime(), after2038);

  FastPropertiesHelper again;
  EXPECT_EQ(again.SyncId(), 7);
  EXPECT_TRUE(again.IsInSocialTeam());
  again.Reset();
  EXPECT_EQ(again.SyncId(), 0);
  EXPECT_TRUE(Simple.KeyExists(KeyAskLifeAvailableTime));
}

TEST_F(Tables, KeepServerInfoBetweenRuns) {
  EXPECT_EQ(ServerInfoDataHelper().MaxLevel, 0);
  ServerInfoDataHelper().UpdateServerInfo(
      {.clientInfo = wire::ClientInfo{.maxLevel = 1800, .forceMinAndroidVersion = 3300},
       .serverVersion = "8"});
  const ServerInfoDataHelper next;
  EXPECT_EQ(next.MaxLevel, 1800);
  EXPECT_EQ(next.ClientMinVersion, "3300");
  EXPECT_EQ(next.ServerVersion, "8");
}

TEST_F(Tables, UseTheDevicesLanguageUntilThePlayerChoosesOne) {
  const std::pair<const char*, const char*> cases[] = {
      {"de_AT.UTF-8", "de"}, {"pt_PT", "pt-BR"}, {"zh_CN.UTF-8", "zh"},
      {"C", "en"},           {"", "en"},         {"fil_PH", "en"}};
  for (const auto& [locale, language] : cases) EXPECT_EQ(engine::LanguageFor({locale}), language) << locale;
  EXPECT_EQ(engine::LanguageFor({"fil-PH", "es-US", "en-US"}), "es")
      << "the first supported language must be used";
  UserSettings settings;
  settings.SetLanguage("tr");
  EXPECT_EQ(settings.GetLanguage(), "tr");
}

TEST_F(Tables, KeepTheServersEventIds) {
  constexpr int ineligible = 9;
  EventDAO events;
  for (int id : {12, 7, ineligible}) {
    EventEntity event{{id}};
    event.Eligible = id != ineligible;
    events.CreateEntity(event);
  }
  const auto eligible = events.FindAllEligibles();
  ASSERT_EQ(eligible.size(), 2u);
  EXPECT_EQ(eligible[0].Id, 7);
  EXPECT_EQ(eligible[1].Id, 12);
}

}  // namespace
}  // namespace game
