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
    map.Pages().ShowPage(MapPage::Leaderboard);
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

// The test acts as the game server.
struct RankingFromServer : Ranking {
  RankingFromServer() {
    SetAddress("GameServer", "https://game.example/");
    UserIdHelper::Instance()->UserId = Own;
    UserIdHelper::Instance()->UpdateNickName("Robin");
  }
  // Waits for the next request and responds. `rankings`: the response to a request for the rankings.
  void Respond(int status, const wire::GetAllLeaderboardsResponseMessage& rankings = {}) {
    ASSERT_TRUE(map.StepUntil([this] { return !http.Requests().empty(); }));
    wire::Response response;
    for (const auto& requested : wire::Read<wire::Request>(http.Requests().front().Request.Body).messages) {
      const bool isOurs = requested.type == wire::MessageTypes::GET_ALL_LEADERBOARDS_MSG;
      response.messages.push_back({.type = wire::MessageTypes(int(requested.type) + 1),
                                   .data = isOurs ? wire::Write(rankings) : "",
                                   .id = requested.id});
    }
    http.Respond(status, wire::Write(response));
    map.Step(8);
  }
  // `stage`: in the league; 0 if the player isn't in it.
  static wire::PlayersLeaderboardEntry Player(const char* name, int64_t id, int score, int stage = 0) {
    return {.score = score,
            .clScore = stage,
            .nickname = name,
            .teamId = -1,
            .teamBadge = "",
            .teamName = "",
            .userId = id};
  }
  // Returns rankings of players and teams in the world, and of players in the country.
  static wire::GetAllLeaderboardsResponseMessage Rankings() {
    wire::GetAllLeaderboardsResponseMessage rankings{.nativeName = "Norway"};
    rankings.globalPlayerLeaderboard.emplace().leaderboard = {Player("Zoe", 8, 3), Player("", 9, 90, 4),
                                                              Player("old name", Own, 1)};
    rankings.localPlayerLeaderboard.emplace().leaderboard = {Player("<b>Ann", 5, 2)};
    rankings.globalTeamLeaderboard.emplace().teamList = {
        {.id = Reds, .name = "Reds", .count = 1, .badge = "", .score = 9},
        {.id = 102, .name = "Blues", .count = 1, .badge = "", .score = 10}};
    rankings.localTeamLeaderboard.emplace();
    return rankings;
  }
  void OpenWithRankings() {
    Open();
    Respond(200, Rankings());
  }

  static constexpr int64_t Own = 7, Reds = 101;
  static constexpr const char* PlayersOfTheWorld = "1 Blaster/4 2*Robin 3 Zoe ";
  engine::FakeHttp http;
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

TEST_F(RankingFromServer, RetriesAFailedRequest) {
  Open();
  Respond(503);
  EXPECT_EQ(VisibleNotice(), "Loading");
  Respond(200, Rankings());
  EXPECT_EQ(VisibleRows("Players"), PlayersOfTheWorld);
  EXPECT_EQ(VisibleNotice(), "");
}

TEST_F(RankingFromServer, ShowsTheListsOfTheWorldAndTheCountry) {
  OpenWithRankings();
  EXPECT_EQ(VisibleRows("Players"), PlayersOfTheWorld);
  map.Tap("Pages/Leaderboard/Content/Regions/Country/Other");
  map.Step(2);
  EXPECT_EQ(VisibleRows("Players"), "1 <b>Ann ");
  EXPECT_EQ(map.TextAt("Pages/Leaderboard/Content/Regions/Country/Chosen/Text"), "Norway");
  map.Tap("Pages/Leaderboard/Content/TeamsTab/Other");
  map.Step(2);
  EXPECT_EQ(VisibleNotice("Teams"), "Empty") << "there are no teams in the player's country";
  map.Tap("Pages/Leaderboard/Content/Regions/World/Other");
  EXPECT_EQ(VisibleRows("Teams"), "1 Blues 2 Reds ");
}

TEST_F(RankingFromServer, SortsTheTeamsAgainWhenAScoreChanges) {
  OpenWithRankings();
  map.Tap("Pages/Leaderboard/Content/TeamsTab/Other");
  map.Step(2);
  LeaderboardPageController::UpdateTeamScore(Reds, 11);
  EXPECT_EQ(VisibleRows("Teams"), "1 Reds 2 Blues ");
}

TEST_F(RankingFromServer, ShowsFriends) {
  OpenWithRankings();
  UserIdHelper::Instance()->FacebookId = "me";
  FacebookLeaderboardDAO::Instance()->BatchInsertOrUpdateFacebookName({{"ann", "Ann Lee"}}, true);
  FacebookLeaderboardDAO::Instance()->UpdateCurrentUser();
  LeaderboardPageController::Instance()->CurrentFacebookLeaderboardTabPage->Activate();
  EXPECT_EQ(VisibleRows("Friends"), "1*Robin 2 Ann L. ");
}

TEST_F(RankingFromServer, UpdatesTheListsWhenThePlayerReturnsToTheGame) {
  OpenWithRankings();
  LeaderboardPageController::Instance()->OnPause(false);
  map.Step(3);
  EXPECT_FALSE(http.Requests().empty());
}

TEST_F(RankingFromServer, ReturnsToItsFirstTabWhenThePageIsLeft) {
  OpenWithRankings();
  map.Tap("Pages/Leaderboard/Content/TeamsTab/Other");
  EXPECT_FALSE(map.At("Pages/Leaderboard/Content/Players").Active());
  map.Pages().ShowPage(MapPage::Map);
  map.Step(60);
  EXPECT_TRUE(map.At("Pages/Leaderboard/Content/Players").Active());
  EXPECT_EQ(VisibleRows("Players"), PlayersOfTheWorld);
}

TEST_F(RankingFromServer, SendsANewRequestWhenReopenedAfterAFailure) {
  const auto fail = [&](int seconds) {
    for (int i = 0; i < 60 * seconds; ++i) {
      map.Step();
      while (!http.Requests().empty()) http.Respond(503);
    }
  };
  Open();
  fail(40);  // until the game has given up
  EXPECT_EQ(VisibleNotice(), "Empty");
  map.Pages().ShowPage(MapPage::Map);
  fail(1);
  map.Pages().ShowPage(MapPage::Leaderboard);
  map.Step(5);
  EXPECT_EQ(VisibleNotice(), "Loading");
}

TEST(RankingOfFriends, ShowsTheLeagueScoreThatTheServerKnows) {
  support::SocialFixture game;
  game.LogIn();
  game.Session().JoinedTeam.emplace().Members[game.Player.User.UserId].CLScore = 12;
  LeaderboardPageController::Instance()->CurrentFacebookLeaderboardTabPage->UpdateNotConnectedContainer();
  EXPECT_TRUE(game.Map.At("Pages/Leaderboard/Content/Friends/Alone/Own/League").ActiveSelf());
  EXPECT_EQ(game.Map.TextAt("Pages/Leaderboard/Content/Friends/Alone/Own/League/Score"), "12");
}

}  // namespace
}  // namespace game
