// Commands to the game server about players and teams.
#include <gtest/gtest.h>

#include "app/game_run.h"
#include "backend/backend_caller.h"
#include "backend/leaderboard_commands.h"
#include "data/database_manager.h"
#include "data/inventory_helper.h"
#include "data/inventory_item_type.h"
#include "data/keys.h"
#include "data/players_leaderboard_dao.h"
#include "data/simple_db_property_dao.h"
#include "data/team_leaderboard_dao.h"
#include "data/user_id_helper.h"
#include "engine/http.h"
#include "engine/loop.h"
#include "shell/addresses.h"
#include "social/nickname_commands.h"
#include "social/team_change_command.h"
#include "support/expect_failures.h"
#include "wire/codec.h"
#include "wire/envelope.h"

namespace {

using game::TeamChangeCommand;
using wire::MessageTypes;

// Sends commands to a fake game server. The test itself responds to them.
class SocialCommands : public testing::Test {
 protected:
  SocialCommands() {
    game::SetAddress("GameServer", "https://game.example/");
    game::UserIdHelper::Instance()->UserId = User;
  }
  static constexpr int64_t User = 8801;

  // Returns the first message of the oldest request.
  template <class Message>
  Message FirstRequest() {
    for (int i = 0; i < 5 && http.Requests().empty(); ++i) loop.Step();
    const auto request = wire::Read<wire::Request>(http.Requests().front().Request.Body);
    return wire::Read<Message>(request.messages.at(0).data.value_or(""));
  }
  template <class Message>
  void Respond(MessageTypes type, const Message& message) {
    wire::Response response;
    response.messages.push_back({.type = type, .data = wire::Write(message)});
    http.Respond(200, wire::Write(response));
  }

  engine::Loop loop;
  game::GameRun run;
  engine::FakeHttp http;
};

TEST_F(SocialCommands, SendTeamChangesUntilTheServerHasConfirmedThem) {
  const auto sentChanges = [&] {
    const std::map<int, std::string> actions = {{1, "join "}, {2, "leave "}};  // the server's numbers
    std::string text;
    for (const auto& change : FirstRequest<wire::TeamChangeMessage>().actionList)
      text += actions.at(change.action) + std::to_string(change.teamId) + ", ";
    return text;
  };
  constexpr int64_t ducks = 77, owls = 5'000'000'000;
  game::SimpleDbPropertyDao::Instance()->UpdateOrCreateValueByKey(game::KeyTeamChangeList,
                                                                  "1-8801--1:nonsense");  // is ignored
  run.Data->User.UpdateUserTeam(ducks, "Ducks", 3);
  game::BackendCaller::Send<TeamChangeCommand>(TeamChangeCommand::Join, User, ducks);
  EXPECT_EQ(sentChanges(), "join 77, ");
  http.Respond(503);

  game::BackendCaller::Send<TeamChangeCommand>(TeamChangeCommand::Leave, User, ducks);
  EXPECT_EQ(sentChanges(), "join 77, leave 77, ");
  TeamChangeCommand(TeamChangeCommand::Join, User, owls);  // before the response arrives
  TeamChangeCommand(TeamChangeCommand::Join, 0, owls);     // no account
  Respond(MessageTypes::TEAM_CHANGE_RESPONSE, wire::TeamChangeResponseMessage{.success = 1});

  run.Data->User.UpdateUserTeam(owls, "Owls", 3);
  game::BackendCaller::Send<TeamChangeCommand>();
  EXPECT_EQ(sentChanges(), "join 5000000000, ");
  Respond(MessageTypes::TEAM_CHANGE_RESPONSE, wire::TeamChangeResponseMessage{.success = 0});
  run.Data->User.UpdateUserTeam(0, "", 0);
  game::BackendCaller::Send<TeamChangeCommand>();
  EXPECT_EQ(sentChanges(), "join 5000000000, leave 5000000000, ")
      << "the player may have left it on another phone";
  Respond(MessageTypes::TEAM_CHANGE_RESPONSE, wire::TeamChangeResponseMessage{.success = 0});
  EXPECT_EQ(TeamChangeCommand::TeamChangedActionList().size(), 1u);

  game::UserIdHelper::Instance()->UserId = User + 1;
  EXPECT_TRUE(TeamChangeCommand::TeamChangedActionList().empty()) << "the change belongs to another account";
}

TEST_F(SocialCommands, UseUpTheNicknameChangeOnlyAfterAFinalResponse) {
  constexpr int success = 0, notPossibleNow = 2;
  for (const auto [answer, changed] : {std::pair{notPossibleNow, false}, {success, true}}) {
    int result = -1;
    game::BackendCaller::Send<game::ChangeNicknameCommand>("Zora", [&](int error) { result = error; });
    EXPECT_EQ(FirstRequest<wire::ChangeNicknameMessage>().nickname, "Zora");
    Respond(MessageTypes::CHANGE_NICKNAME_RESPONSE, wire::ChangeNicknameResponseMessage{.error = answer});
    EXPECT_EQ(result, answer);
    EXPECT_EQ(game::InventoryHelper::Instance()->IsUserTypeExists(game::UserType::USER_TYPE_NAME_CHANGED),
              changed);
  }
}

TEST_F(SocialCommands, LoadAllLeaderboardsTogether) {
  bool done = false;
  game::BackendCaller::Send<game::GetAllLeaderboardsCommand>([&](bool success) { done = success; });
  FirstRequest<game::NoBody>();
  wire::GetAllLeaderboardsResponseMessage reply{.nativeName = "Norway"};
  reply.globalTeamLeaderboard.emplace().teamList = {{.id = 101, .name = "Reds", .badge = "", .score = 9}};
  reply.localTeamLeaderboard.emplace();
  reply.globalPlayerLeaderboard.emplace();
  reply.localPlayerLeaderboard.emplace().leaderboard = {
      {.score = 5, .nickname = "Zoe", .teamId = -1, .teamBadge = "", .teamName = "", .userId = 1}};
  Respond(MessageTypes::GET_ALL_LEADERBOARDS_RESPONSE, reply);
  for (int i = 0; i < 5 && !done; ++i) loop.Step();
  EXPECT_TRUE(done);
  EXPECT_EQ(game::TeamLeaderboardDAO::Instance()->GetLeaderBoardEntries(game::LeaderboardType::Global).size(),
            1u);
  EXPECT_EQ(
      game::PlayersLeaderboardDAO::Instance()->GetLeaderBoardEntries(game::LeaderboardType::Local).size(),
      1u);
  EXPECT_EQ(game::SimpleDbPropertyDao::Instance()->FindValueByKey(game::KeyCountry), "Norway");
}

TEST_F(SocialCommands, ReportIfTheLeaderboardsCantBeStored) {
  support::ExpectFailures();
  std::optional<bool> stored;
  game::BackendCaller::Send<game::GetAllLeaderboardsCommand>([&](bool success) { stored = success; });
  FirstRequest<game::NoBody>();
  game::DatabaseManager::Instance()->ExecuteQuery("pragma query_only = 1");
  Respond(MessageTypes::GET_ALL_LEADERBOARDS_RESPONSE, wire::GetAllLeaderboardsResponseMessage{});
  for (int i = 0; i < 5 && !stored; ++i) loop.Step();
  EXPECT_EQ(stored, false);
}

}  // namespace
