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

  // Returns all entries without their ids.
  DataTable Stored() {
    return Data.Database.ExecuteQuery(
        "select \"from\", messageId, fromId, type from InboxEntries order by id");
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
  Lives.AddEntry("Ann \"A\" Çelik", "7", 1, InboxDAO::ASK_LIVES_TYPE);
  Lives.AddEntry("Bob", "8", int64_t{1} << 40, InboxDAO::DAILY_BONUS_LIVES_TYPE);
  const DataTable before = Stored();
  Lives.SaveToFile("42");
  Lives.Reset();
  Lives.LoadFromFile("43");
  EXPECT_EQ(Lives.GetCount(), 0);
  Lives.LoadFromFile("42");
  EXPECT_EQ(Stored(), before);

  Files.Write(Files.DataFolder() / "43.dat", "[{\"id\": 1, \"fr", engine::FileAccess::OwnerOnly);
  Lives.LoadFromFile("43");
  EXPECT_EQ(Lives.GetCount(), 2) << "an invalid file must be ignored";

  Lives.Reset();
  Lives.SaveToFile("42");
  EXPECT_FALSE(Files.Exists(Files.DataFolder() / "42.dat")) << "an empty inbox needs no file";
}

// After a repair, the database can give new rows the ids of saved lives.
TEST_F(Inbox, IsRestoredCompletelyEvenIfItsIdsAreReused) {
  for (const char* message : {"1", "2", "3"}) Lives.AddEntry("Ann", message, 1, InboxDAO::ASK_LIVES_TYPE);
  Lives.RemoveEntry(1);
  Lives.SaveToFile("42");  // with the ids 2 and 3
  Lives.Reset();
  Data.Database.ExecuteUpdate("update sqlite_sequence set seq = 2 where name = 'InboxEntries'");
  Lives.LoadFromFile("42");
  EXPECT_EQ(Lives.GetCount(), 2);
}

TEST_F(Inbox, KeepsLivesFromBeforeTheFirstAccount) {
  Lives.AddEntry("Ann", "1", 1, InboxDAO::ASK_LIVES_TYPE);
  Lives.SaveToFile("7");
  Lives.Reset();
  Lives.AddEntry("Bob", "2", 2, InboxDAO::ASK_LIVES_TYPE);
  FbConnectAndLinkServices::SwitchUser(7, "token", {}, {});
  EXPECT_EQ(Lives.GetCount(), 2);
}

TEST_F(Inbox, DoesNotRestoreUsedLivesForTheSameAccount) {
  constexpr int64_t account = 7, otherAccount = 8;
  const auto switchTo = [](int64_t user) { FbConnectAndLinkServices::SwitchUser(user, "token", {}, {}); };
  Data.User.UserId = account;
  Lives.AddEntry("Ann", "1", 1, InboxDAO::ASK_LIVES_TYPE);
  switchTo(otherAccount);
  EXPECT_EQ(Lives.GetCount(), 0);
  switchTo(account);
  ASSERT_EQ(Lives.GetCount(), 1);
  Lives.RemoveEntry(*Lives.GetAllEntries()[0].Id);  // as when the player uses the life
  switchTo(account);
  EXPECT_EQ(Lives.GetCount(), 0);
}

}  // namespace
}  // namespace game
