#include "data/inbox_dao.h"

#include <gtest/gtest.h>

#include "backend/fb_connect_and_link_services.h"
#include "data/player_data.h"
#include "engine/files.h"

namespace game {
namespace {

struct Inbox : testing::Test {
  engine::MemoryFiles Files;
  PlayerData Data;
  InboxDAO& Lives = Data.Inbox;

  DataTable Stored() {
    return Data.Database.ExecuteQuery(
        "select id, \"from\", messageId, fromId, type from InboxEntries order by id");
  }
};

TEST_F(Inbox, AcceptsEachMessageOnce) {
  EXPECT_TRUE(Lives.AddEntry("Ann", "it's \"7\"", 1, InboxDAO::ASK_LIVES_TYPE));
  EXPECT_FALSE(Lives.AddEntry("Ann", "it's \"7\"", 1, InboxDAO::ASK_LIVES_TYPE));
  EXPECT_TRUE(Lives.AddEntry("Bob", "it's \"7\"", 2, InboxDAO::DAILY_BONUS_LIVES_TYPE));
  EXPECT_EQ(Lives.GetCount(), 2);
  EXPECT_EQ(Lives.GetCountByType(InboxDAO::ASK_LIVES_TYPE), 1);
}

TEST_F(Inbox, IsSavedAndRestoredPerAccount) {
  Lives.AddEntry("Ann \"A\" Çelik", "7", 1, 0);
  Lives.AddEntry("Bob", "8", int64_t{1} << 40, 1);
  const DataTable before = Stored();
  Lives.SaveToFile("42");
  Lives.Reset();
  Lives.LoadFromFile("43");
  EXPECT_EQ(Lives.GetCount(), 0);
  Lives.LoadFromFile("42");
  DataTable after = Stored();
  ASSERT_EQ(after.size(), 2u);
  for (size_t i : {0, 1}) after[i][0] = before[i][0];  // the ids are new
  EXPECT_EQ(after, before);

  Files.Write(Files.DataFolder() / "43.dat", "[{\"id\": 1, \"fr", engine::FileAccess::OwnerOnly);
  Lives.LoadFromFile("43");
  EXPECT_EQ(Lives.GetCount(), 2) << "an invalid file must be ignored";

  Lives.Reset();
  Lives.SaveToFile("42");
  EXPECT_FALSE(Files.Exists(Files.DataFolder() / "42.dat"));
}

TEST_F(Inbox, DoesNotRestoreUsedLivesForTheSameAccount) {
  const auto switchTo = [](int64_t user) { FbConnectAndLinkServices::SwitchUser(user, "token", {}, {}); };
  Data.User.UserId = 7;
  Lives.AddEntry("Ann", "7", 1, 0);
  switchTo(8);
  EXPECT_EQ(Lives.GetCount(), 0);
  switchTo(7);
  EXPECT_EQ(Lives.GetCount(), 1);
  Lives.Reset();
  switchTo(7);
  EXPECT_EQ(Lives.GetCount(), 0);
}

}  // namespace
}  // namespace game
