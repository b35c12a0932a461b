// The player's friends on Facebook, and their pictures.
#include <gtest/gtest.h>

#include "app/game_run.h"
#include "data/database_manager.h"
#include "data/download_manager.h"
#include "engine/clock.h"
#include "engine/http.h"
#include "engine/loop.h"
#include "social/friends/facebook_executor.h"
#include "social/friends/facebook_image_utils.h"
#include "social/friends/fb_friends_manager.h"
#include "social/friends/fb_images_manager.h"
#include "social/friends/fetch_requests_processor.h"
#include "support/expect_failures.h"
#include "support/facebook_server.h"

namespace game {
namespace {

class FriendsTest : public testing::Test {
 protected:
  // Runs the game until the condition is true, for ten seconds at most. Polls the network last, so that the
  // condition sees each download before the game crops its picture and deletes it.
  bool Wait(const std::function<bool()>& condition) {
    const double begin = engine::Clock::Current().SecondsSinceStart();
    while (!condition() && engine::Clock::Current().SecondsSinceStart() - begin < 10) {
      loop.Step();
      network.Poll();
    }
    return condition();
  }
  void Connect() {
    bool done = false;
    FacebookExecutor::Execute([&](bool) { done = true; });
    ASSERT_TRUE(Wait([&] { return done; }));
    UserIdHelper::Instance()->FacebookId = "9001";
    UserIdHelper::Instance()->FacebookToken = support::FacebookServer::Token;
  }

  engine::MemoryFiles files;
  engine::Loop loop;
  engine::CurlHttp network;
  GameRun run;
  support::FacebookServer facebook;
};

constexpr const char* friendList = R"({"friends": {"data": [
    {"id": "9011", "name": "Christopherson Smith", "picture": {"data": {"url": "https://pictures.example/1"}}},
    {"id": "9012", "name": "Mia"}, {"id": "9011", "name": "Christopherson Smith"}, {"name": "Nobody"}]}})";

TEST_F(FriendsTest, FriendsAreRequestedOnceAndTheirNamesAreKnown) {
  std::optional<size_t> friends;
  const auto requestFriends = [&] {
    friends.reset();
    FBFriendsManager::GetOrRequestGameFriendList([&](const auto& all) { friends = all.size(); });
    return Wait([&] { return friends.has_value(); });
  };
  ASSERT_TRUE(requestFriends());
  EXPECT_EQ(friends, 0u) << "the player hasn't signed in yet";
  Connect();
  facebook.Respond("/me", "nonsense", 500);
  ASSERT_TRUE(requestFriends());
  EXPECT_EQ(friends, 0u);
  facebook.Respond("/me", friendList);
  ASSERT_TRUE(requestFriends() && requestFriends());
  EXPECT_EQ(friends, 3u);
  EXPECT_EQ(facebook.RequestPaths().size(), 2u);
  for (const std::string& path : facebook.RequestPaths()) {
    EXPECT_FALSE(path.starts_with("!")) << "the request must contain the token";
    EXPECT_EQ(path.find(support::FacebookServer::Token), path.npos) << "the token must not be in the URL";
  }
  EXPECT_EQ(FBFriendsManager::GetShortNameWithFacebookId("9011"), "Christoph.");
  EXPECT_EQ(FBFriendsManager::GetFullNameWithFacebookId("9011"), "Christopherson Smith");
  EXPECT_EQ(FBFriendsManager::GetShortNameWithFacebookId("1"), "No Name");
  EXPECT_EQ(FacebookLeaderboardDAO::Instance()->GetFacebookFriendsCount(), 2);
}

TEST_F(FriendsTest, FriendsToInviteAreSortedByAlphabet) {
  Connect();
  facebook.Respond("/me", R"({"invitable_friends": {"data": [
      {"id": "1", "name": "Zeynep"}, {"id": "2", "name": "Çağla"}, {"id": "3", "name": "de Boer"},
      {"id": "4", "name": "Deniz"}, {"id": "5", "name": "Cem"}]}})");
  std::string names;
  FBFriendsManager::GetOrRequestInvitableFriendList([&](const auto& friends) {
    for (const FacebookFriend& person : friends) names += person.Name + " ";
  });
  ASSERT_TRUE(Wait([&] { return !names.empty(); }));
  EXPECT_EQ(names, "Cem Çağla de Boer Deniz Zeynep ");
}

TEST_F(FriendsTest, FriendsAreKnownEvenIfTheDiskIsFull) {
  Connect();
  facebook.Respond("/me", friendList);
  ::support::ExpectFailures();
  DatabaseManager::Instance()->ExecuteQuery("pragma query_only = 1");
  size_t friends = 0;
  FBFriendsManager::GetOrRequestGameFriendList([&](const auto& all) { friends = all.size(); });
  EXPECT_TRUE(Wait([&] { return friends == 3; }));
  DatabaseManager::Instance()->ExecuteQuery("pragma query_only = 0");
}

TEST_F(FriendsTest, OnlyAnInvalidTokenEndsTheConnection) {
  Connect();
  const auto requestFriends = [&](const char* error) {
    facebook.Respond("/me", error, 400);
    bool done = false;
    FBFriendsManager::GetOrRequestGameFriendList([&](const auto&) { done = true; });
    return Wait([&] { return done; });
  };
  ASSERT_TRUE(requestFriends(R"({"error": {"type": "GraphMethodException", "code": 190}})"));
  EXPECT_TRUE(UserIdHelper::Instance()->IsConnectedToFb());
  ASSERT_TRUE(requestFriends(R"({"error": {"type": "OAuthException", "code": 190}})"));
  EXPECT_FALSE(UserIdHelper::Instance()->IsConnectedToFb());
  EXPECT_EQ(UserIdHelper::Instance()->FacebookToken, "");
  EXPECT_FALSE(FacebookSession::Instance()->IsLoggedIn());
}

TEST_F(FriendsTest, ATokenThatIsAboutToExpireIsRenewed) {
  struct Sdk : FacebookSdk {
    void SignIn(std::vector<std::string>, TokenCallback done) override {
      done(FacebookToken{"short", "9001", engine::Clock::Current().UtcSeconds() + 30});
    }
    void Refresh(const FacebookToken&, TokenCallback done) override {
      if (Responds) done(FacebookToken{"long", "9001"});
    }
    void Send(FacebookRequest, std::function<void(const FacebookResponse&)>) override {}
    bool Responds = true;
  };
  const auto sdk = std::make_shared<Sdk>();
  FacebookSession& session = *FacebookSession::Instance();
  session.Sdk = sdk;
  for (const char* token : {"long", "short"}) {
    bool isDone = false;
    FacebookExecutor::Execute([&](bool isLoggedIn) { isDone = isLoggedIn; });
    ASSERT_TRUE(Wait([&] { return isDone; }));
    EXPECT_EQ(session.CurrentAccessToken()->Text, token);
    session.LogOut();
    sdk->Responds = false;
  }
}

TEST_F(FriendsTest, NamesAreShortened) {
  for (const auto& [name, shown] : {std::pair{"Anna  Maria Lopez ", "Anna L."}, {"Mia", "Mia "}, {"  ", ""}})
    EXPECT_EQ(FBFriendsManager::FormatFacebookName(name), shown);
}

TEST_F(FriendsTest, RequestsFromFriendsAreRead) {
  FacebookResponse response{
      .Result = engine::Value::Parse(
          R"({"data": [{"id": "5", "data": "invite", "from": {"id": "9011", "name": "Mia"}},
                                {"id": "6"}, null]})")};
  const auto requests = FetchRequestsProcessor::Read(response);
  ASSERT_TRUE(requests && requests->size() == 1);
  EXPECT_EQ(requests->front().Text(), "Id:9011 Name:Mia Data:invite RequestId:5");
  response.Cancelled = true;
  EXPECT_FALSE(FetchRequestsProcessor::Read(response));
}

TEST_F(FriendsTest, TheTokenIsOnlySentToFacebook) {
  Connect();
  std::string elsewhere = Address("Facebook", "photo");
  const std::string_view host = "127.0.0.1";
  elsewhere.replace(elsewhere.find(host), host.size(), "localhost");
  bool isDone = false;
  FBImagesManager::DownloadUserImage("9011", elsewhere, false, [&](bool) { isDone = true; });
  ASSERT_TRUE(Wait([&] { return isDone; }));
  ASSERT_FALSE(facebook.RequestPaths().empty());
  for (const std::string& path : facebook.RequestPaths())
    EXPECT_EQ(path, "!/photo") << "the request must not contain the token";
}

TEST_F(FriendsTest, PicturesAreMadeRound) {
  Connect();
  engine::Image photo(200, 100);  // red, with a blue square in the middle
  for (int x = 0; x < 200; ++x)
    for (int y = 0; y < 100; ++y) {
      const bool middle = x >= 50 && x < 150;
      const uint8_t color[] = {uint8_t(middle ? 0 : 255), 0, uint8_t(middle ? 255 : 0), 255};
      std::copy_n(color, 4, photo.At(x, y));
    }
  facebook.Respond("/9011/picture", photo.ToPng());
  facebook.Respond("/9012/picture", "<html>");
  std::vector<std::string> results;
  const std::vector<std::string> ids = {"9011", "9011", "9012", "9013", "../a", ""};
  for (const std::string& id : ids)
    FBImagesManager::DownloadUserImage(id, "", false, [&results, id](bool success) {
      results.push_back(id + (success ? " loaded" : " failed"));
    });
  EXPECT_EQ(results, (std::vector<std::string>{"../a failed", " failed"})) << "invalid ids must fail at once";
  ASSERT_TRUE(Wait([&] { return results.size() == ids.size(); }));
  const auto circle = FacebookImageUtils::Read("9011");
  ASSERT_TRUE(circle);
  EXPECT_EQ(circle->Width, 100);
  EXPECT_EQ(circle->At(0, 0)[3], 0);
  for (const int x : {1, 50, 99}) EXPECT_EQ(circle->At(x, 50)[2], 255) << x;
  EXPECT_FALSE(FacebookImageUtils::Read("9012"));
  EXPECT_TRUE(files.List(files.DataFolder() / "CSDownloads").empty());
  EXPECT_EQ(facebook.RequestPaths().size(), 5u)
      << "9011 and 9012 are downloaded once; 9013 fails and is tried three times";
  for (const std::string& path : facebook.RequestPaths())
    EXPECT_TRUE(path.starts_with("/901")) << "the token is missing, or in the URL: " << path;
  FacebookImageUtils::ClearFacebookImages();
  EXPECT_FALSE(FacebookImageUtils::Read("9011"));
}

// The game crops pictures on another thread, which may write its file after all others have been deleted.
TEST_F(FriendsTest, CancelledPicturesLeaveNoFiles) {
  Connect();
  facebook.Respond("/9011/picture", engine::Image(1000, 1000).ToPng());
  FBImagesManager::DownloadUserImage("9011", "", false, [](bool) {});
  ASSERT_TRUE(Wait([] { return DownloadManager::Instance()->HasDownloaded("FB_9011"); }));
  for (int i = 0; i < 3; ++i) loop.Step();  // the cropping begins
  FBImagesManager::AbortDownloads();
  FacebookImageUtils::ClearFacebookImages();
  ASSERT_TRUE(Wait([&] { return files.List(files.DataFolder() / "CSDownloads").empty(); }));
  EXPECT_FALSE(FacebookImageUtils::Read("9011"));
}

TEST_F(FriendsTest, PicturesAppearEvenIfTheDiskIsFull) {
  Connect();
  facebook.Respond("/901", engine::Image(10, 10).ToPng());
  int results = 0;
  const auto download = [&](const char* id, const std::string& path) {
    FBImagesManager::DownloadUserImage(id, path, false, [&](bool success) { results += success; });
  };
  download("9011", "");
  ASSERT_TRUE(Wait([] { return DownloadManager::Instance()->HasDownloaded("FB_9011"); }));
  ::support::ExpectFailures();
  DatabaseManager::Instance()->ExecuteQuery("pragma query_only = 1");
  EXPECT_TRUE(Wait([&] { return results == 1; }));
  FacebookImageUtils::ClearFacebookImages();
  download("9011", Address("Facebook", "9011/new"));
  EXPECT_TRUE(Wait([&] { return results == 2; })) << "the old photo can't be deleted";
  DatabaseManager::Instance()->ExecuteQuery("pragma query_only = 0");
  download("9012", "");
  EXPECT_TRUE(Wait([&] { return results == 3; }));
}

}  // namespace
}  // namespace game
