// The page of the rankings.
#include <gtest/gtest.h>

#include "backend/leaderboard_commands.h"
#include "backend/network_helper.h"
#include "engine/http.h"
#include "map/ranking/leaderboard_page_controller.h"
#include "shell/addresses.h"
#include "support/open_map.h"
#include "ui/player_row.h"
#include "wire/codec.h"
#include "wire/envelope.h"

namespace game {
namespace {

struct Ranking : testing::Test {
  Ranking() { NetworkHelper::Connected = true; }

  void Open() {
    map.StepUntilCalm();
    map.Pages().SlideToPosition(2);
    map.Step(60);
  }
  // What is seen of a board in place of its rows.
  std::string Notice(const std::string& board = "Players") {
    std::string seen;
    for (const char* notice : {"Loading", "NoInternet", "Empty"})
      if (map.At("Pages/Leaderboard/Content/" + board + "/" + notice).Active()) seen += notice;
    return seen;
  }
  // The names in sight, from the first place on.
  std::string Names(const std::string& board) {
    std::map<float, std::string> names;
    engine::Node& rows = map.At("Pages/Leaderboard/Content/" + board + "/List/Content");
    for (const auto* row : rows.GetAllBelow<PlayerRow>()) {
      const auto& name =
          row->NicknameSelfText->Host().Active() ? row->NicknameSelfText : row->NicknameOtherText;
      names[-row->Host().Position().y] = name->Text();
    }
    std::string all;
    for (const auto& [y, name] : names) all += name + " ";
    return all;
  }

  OpenMap map{{.LevelsWon = 4}};
};

TEST_F(Ranking, SaysWhyThereIsNothing) {
  Open();
  EXPECT_EQ(Notice(), "Empty") << "no server";
  EXPECT_FALSE(map.At("Pages/Leaderboard/Content/FriendsTab").Active()) << "the game doesn't know Facebook";
  NetworkHelper::Connected = false;
  map.Tap("Pages/Leaderboard/Content/TeamsTab/Other");
  map.Step(2);
  EXPECT_EQ(Notice("Teams"), "NoInternet");
}

// The game server is played by the test.
TEST_F(Ranking, ShowsWhatTheServerTells) {
  SetAddress("GameServer", "https://game.example/");
  engine::HandHttp http;
  UserIdHelper::Instance()->UserId = 7;
  UserIdHelper::Instance()->UpdateNickName("Robin");
  const auto answer = [&](int status, const wire::GetAllLeaderboardsResponseMessage& rankings) {
    for (int i = 0; i < 600 && http.Requests().empty(); ++i) map.Step();
    wire::Response response;
    for (const auto& asked : wire::Read<wire::Request>(http.Requests().front().Request.Body).messages) {
      const bool isOurs = asked.type == wire::MessageTypes::GET_ALL_LEADERBOARDS_MSG;
      response.messages.push_back({.type = wire::MessageTypes(int(asked.type) + 1),
                                   .data = isOurs ? wire::Write(rankings) : "",
                                   .id = asked.id});
    }
    http.Answer(status, wire::Write(response));
    map.Step(8);
  };
  Open();
  answer(503, {});
  EXPECT_EQ(Notice(), "Loading") << "it asks again";
  wire::GetAllLeaderboardsResponseMessage rankings{.nativeName = "Norway"};
  const auto player = [](const char* name, int64_t id, int score) {
    return wire::PlayersLeaderboardEntry{
        .score = score, .nickname = name, .teamId = -1, .teamBadge = "", .teamName = "", .userId = id};
  };
  rankings.globalPlayerLeaderboard.emplace().leaderboard = {player("Zoe", 8, 3), player("", 9, 90),
                                                            player("old name", 7, 1)};
  rankings.localPlayerLeaderboard.emplace().leaderboard = {player("<b>Ann", 5, 2)};
  rankings.globalTeamLeaderboard.emplace().teamList = {
      {.id = 101, .name = "Reds", .count = 1, .badge = "", .score = 9},
      {.id = 102, .name = "Blues", .count = 1, .badge = "", .score = 10}};
  rankings.localTeamLeaderboard.emplace();
  answer(200, rankings);

  EXPECT_EQ(Names("Players"), "Blaster Robin Zoe ");
  EXPECT_EQ(Notice(), "");
  map.Tap("Pages/Leaderboard/Content/Regions/Country/Other");
  map.Step(2);
  EXPECT_EQ(Names("Players"), "<b>Ann ");
  EXPECT_EQ(map.TextAt("Pages/Leaderboard/Content/Regions/Country/Chosen/Text"), "Norway");
  map.Tap("Pages/Leaderboard/Content/TeamsTab/Other");
  map.Step(2);
  EXPECT_EQ(Notice("Teams"), "Empty") << "the country's teams";
  map.Tap("Pages/Leaderboard/Content/Regions/World/Other");
  LeaderboardPageController::UpdateTeamScore(101, 11);
  EXPECT_EQ(Names("Teams"), "Reds Blues ");

  LeaderboardPageController::Instance()->OnPause(false);
  map.Step(3);
  EXPECT_FALSE(http.Requests().empty()) << "who was away sees what is new";

  map.Pages().SlideToPosition(0);
  map.Step(60);
  EXPECT_TRUE(map.At("Pages/Leaderboard/Content/Players").Active()) << "it begins anew";
  EXPECT_EQ(Names("Players"), "Blaster Robin Zoe ");
}

}  // namespace
}  // namespace game
