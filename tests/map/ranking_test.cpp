// The rankings page: its lists, and the messages shown when a list is empty or can't be loaded.
#include <gtest/gtest.h>

#include "backend/leaderboard_commands.h"
#include "backend/network_helper.h"
#include "engine/http.h"
#include "engine/label.h"
#include "map/ranking/facebook_leaderboard_tab_page.h"
#include "map/ranking/leaderboard_page_controller.h"
#include "shell/addresses.h"
#include "support/map_fixture.h"
#include "support/social_fixture.h"
#include "ui/player_row.h"
#include "wire/codec.h"
#include "wire/envelope.h"

namespace game {
namespace {

struct Ranking : testing::Test {
  Ranking() { NetworkHelper::Connected = true; }

  void Open() {
    map.StepUntilSettled();
    map.Pages().SlideToPosition(2);
    map.Step(60);
  }
  // Returns the name of the notice that is shown instead of an empty list.
  std::string VisibleNotice(const std::string& board = "Players") {
    std::string seen;
    for (const char* notice : {"Loading", "NoInternet", "Empty"})
      if (map.At("Pages/Leaderboard/Content/" + board + "/" + notice).Active()) seen += notice;
    return seen;
  }
  // Returns the visible ranks and names in order, with an asterisk in front of the player's own name. The
  // stage in the league follows the name of those who are in it.
  std::string VisibleRows(const std::string& board) {
    std::map<float, std::string> names;
    engine::Node& rows = map.At("Pages/Leaderboard/Content/" + board + "/List/Content");
    for (const auto* row : rows.GetAllInChildren<PlayerRow>()) {
      const bool own = row->NicknameSelfText->Host().Active();
      std::string& text = names[-row->Host().Position().y];
      text = row->RankText->Text() + (own ? "*" : " ") +
             (own ? row->NicknameSelfText : row->NicknameOtherText)->Text();
      const engine::Node* league = row->Host().Find("League");
      if (league && league->Active()) text += "/" + league->Find("Score")->Get<engine::Label>()->Text();
    }
    std::string all;
    for (const auto& [y, name] : names) all += name + " ";
    return all;
  }

  MapFixture map{{.LevelsWon = 4}};
};

TEST_F(Ranking, SaysWhyAListIsEmpty) {
  Open();
  EXPECT_EQ(VisibleNotice(), "Empty") << "there is no server";
  EXPECT_FALSE(map.At("Pages/Leaderboard/Content/FriendsTab").Active()) << "Facebook isn't available";
  NetworkHelper::Connected = false;
  map.Tap("Pages/Leaderboard/Content/TeamsTab/Other");
  map.Step(2);
  EXPECT_EQ(VisibleNotice("Teams"), "NoInternet");
}

// The test acts as the game server.
TEST_F(Ranking, ShowsTheListsFromTheServer) {
  SetAddress("GameServer", "https://game.example/");
  engine::FakeHttp http;
  UserIdHelper::Instance()->UserId = 7;
  UserIdHelper::Instance()->UpdateNickName("Robin");
  const auto respond = [&](int status, const wire::GetAllLeaderboardsResponseMessage& rankings) {
    for (int i = 0; i < 600 && http.Requests().empty(); ++i) map.Step();
    wire::Response response;
    for (const auto& requested : wire::Read<wire::Request>(http.Requests().front().Request.Body).messages) {
      const bool isOurs = requested.type == wire::MessageTypes::GET_ALL_LEADERBOARDS_MSG;
      response.messages.push_back({.type = wire::MessageTypes(int(requested.type) + 1),
                                   .data = isOurs ? wire::Write(rankings) : "",
                                   .id = requested.id});
    }
    http.Respond(status, wire::Write(response));
    map.Step(8);
  };
  Open();
  respond(503, {});
  EXPECT_EQ(VisibleNotice(), "Loading") << "the request must be retried";
  wire::GetAllLeaderboardsResponseMessage rankings{.nativeName = "Norway"};
  const auto player = [](const char* name, int64_t id, int score, int stage = 0) {
    return wire::PlayersLeaderboardEntry{.score = score,
                                         .clScore = stage,
                                         .nickname = name,
                                         .teamId = -1,
                                         .teamBadge = "",
                                         .teamName = "",
                                         .userId = id};
  };
  rankings.globalPlayerLeaderboard.emplace().leaderboard = {player("Zoe", 8, 3), player("", 9, 90, 4),
                                                            player("old name", 7, 1)};
  rankings.localPlayerLeaderboard.emplace().leaderboard = {player("<b>Ann", 5, 2)};
  rankings.globalTeamLeaderboard.emplace().teamList = {
      {.id = 101, .name = "Reds", .count = 1, .badge = "", .score = 9},
      {.id = 102, .name = "Blues", .count = 1, .badge = "", .score = 10}};
  rankings.localTeamLeaderboard.emplace();
  respond(200, rankings);

  EXPECT_EQ(VisibleRows("Players"), "1 Blaster/4 2*Robin 3 Zoe ");
  EXPECT_EQ(VisibleNotice(), "");
  map.Tap("Pages/Leaderboard/Content/Regions/Country/Other");
  map.Step(2);
  EXPECT_EQ(VisibleRows("Players"), "1 <b>Ann ");
  EXPECT_EQ(map.TextAt("Pages/Leaderboard/Content/Regions/Country/Chosen/Text"), "Norway");
  map.Tap("Pages/Leaderboard/Content/TeamsTab/Other");
  map.Step(2);
  EXPECT_EQ(VisibleNotice("Teams"), "Empty") << "there are no teams in the player's country";
  map.Tap("Pages/Leaderboard/Content/Regions/World/Other");
  LeaderboardPageController::UpdateTeamScore(101, 11);
  EXPECT_EQ(VisibleRows("Teams"), "1 Reds 2 Blues ");

  UserIdHelper::Instance()->FacebookId = "me";
  FacebookLeaderboardDAO::Instance()->BatchInsertOrUpdateFacebookName({{"ann", "Ann Lee"}}, true);
  FacebookLeaderboardDAO::Instance()->UpdateCurrentUser();
  LeaderboardPageController::Instance()->CurrentFacebookLeaderboardTabPage->Activate();
  EXPECT_EQ(VisibleRows("Friends"), "1*Robin 2 Ann L. ");
  UserIdHelper::Instance()->FacebookId = "";

  LeaderboardPageController::Instance()->OnPause(false);
  map.Step(3);
  EXPECT_FALSE(http.Requests().empty()) << "a return to the game must update the lists";

  map.Pages().SlideToPosition(0);
  map.Step(60);
  EXPECT_TRUE(map.At("Pages/Leaderboard/Content/Players").Active())
      << "the page must start with its first tab again";
  EXPECT_EQ(VisibleRows("Players"), "1 Blaster/4 2*Robin 3 Zoe ");
}

TEST_F(Ranking, SendsANewRequestWhenReopenedAfterAFailure) {
  SetAddress("GameServer", "https://game.example/");
  engine::FakeHttp http;
  UserIdHelper::Instance()->UserId = 7;
  const auto fail = [&](int seconds) {
    for (int i = 0; i < 60 * seconds; ++i) {
      map.Step();
      while (!http.Requests().empty()) http.Respond(503);
    }
  };
  Open();
  fail(40);
  EXPECT_EQ(VisibleNotice(), "Empty");
  map.Pages().SlideToPosition(0);
  fail(1);
  map.Pages().SlideToPosition(2);
  map.Step(5);
  EXPECT_EQ(VisibleNotice(), "Loading");
}

TEST(RankingOfFriends, ShowsTheLeagueScoreThatTheServerKnows) {
  support::SocialFixture game;
  game.LogIn();
  game.Session().JoinedTeam.emplace().Members[7].CLScore = 12;
  LeaderboardPageController::Instance()->CurrentFacebookLeaderboardTabPage->UpdateNotConnectedContainer();
  EXPECT_TRUE(game.Map.At("Pages/Leaderboard/Content/Friends/Alone/Own/League").ActiveSelf());
  EXPECT_EQ(game.Map.TextAt("Pages/Leaderboard/Content/Friends/Alone/Own/League/Score"), "12");
}

}  // namespace
}  // namespace game
