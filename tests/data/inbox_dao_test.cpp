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
