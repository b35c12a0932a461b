#include <gtest/gtest.h>

#include "data/player_data.h"
#include "wire/leaderboard_messages.h"
#include "wire/team_chest_messages.h"

namespace game {
namespace {

struct Leaderboards : testing::Test {
  PlayerData Data;
};

wire::FacebookLeaderboardEntry Friend(std::string id, int level, int clScore) {
  return {.facebookId = id, .level = level, .teamId = 5, .badge = "cat", .nickname = "N", .clScore = clScore};
}

TEST_F(Leaderboards, AddFriendsByNameAndThenTheirLevels) {
  FacebookLeaderboardDAO& friends = Data.Friends;
  friends.UpdateCurrentUser();
  EXPECT_EQ(friends.GetFacebookFriendsCount(), -1);
  EXPECT_EQ(friends.CountAll(), 0) << "there must be no row without Facebook";

  Data.User.FacebookId = "me";
  Data.Levels.SaveOrUpdateLevel(44, 1, 1);
  friends.UpdateCurrentUser();
  EXPECT_EQ(friends.GetHighestFriendLevel(), -1);
  friends.BatchInsertOrUpdateFacebookName({{"a", "Ann"}, {"b", "Bob"}, {"c", "C"}}, true);
  friends.BatchInsertOrUpdateFacebookName({{"c", "Cem"}}, false);
  EXPECT_TRUE(friends.UpdateFromBackend(
      {.leaderboard = {Friend("a", 40, 0), Friend("b", 30, 12), Friend("c", 40, 2)}}));

  std::string names;
  for (const LeaderboardItemEntity& item : friends.GetLeaderBoardEntries()) names += item.Name + ",";
  EXPECT_EQ(names, " ,Cem,Bob,Ann,");
  EXPECT_EQ(friends.GetHighestFriendLevel(), 40);
  EXPECT_EQ(friends.GetFacebookFriendsCount(), 3);

  EXPECT_FALSE(friends.UpdateFromBackend({.leaderboard = {Friend("a", 50, 0), Friend("stranger", 1, 0)}}));
  EXPECT_EQ(friends.GetHighestFriendLevel(), 40) << "an unknown friend must reject the whole response";
}

TEST_F(Leaderboards, ReplaceOneListAndUpdateThePlayersOwnRows) {
  PlayersLeaderboardDAO& players = Data.Players;
  const int64_t me = (int64_t{1} << 32) + 1;
  Data.User.UserId = me;
  Data.User.UpdateNickName("Me");
  Data.Levels.SaveOrUpdateLevel(109, 1, 1);
  players.UpdateFromBackend({.leaderboard = {{.score = 7, .userId = 7}}}, LeaderboardType::Local);
  players.UpdateFromBackend({.leaderboard = {{.score = 1, .updateTime = me, .userId = me},
                                             {.score = 100, .clScore = 10, .updateTime = 2, .userId = 3},
                                             {.score = 110, .updateTime = 1, .userId = 4}}},
                            LeaderboardType::Global);
  players.UpdateCurrentUserTeam({7, "Cats", "cat"});

  const auto found = players.GetLeaderBoardEntries(LeaderboardType::Global);
  ASSERT_EQ(found.size(), 3u);
  EXPECT_EQ(found[0].UserId, 4) << "of two equal players, the earlier one ranks higher";
  EXPECT_EQ(found[1].UserId, me);
  EXPECT_EQ(found[1].UpdateTime, me);
  EXPECT_EQ(found[1].Score, 110);
  EXPECT_EQ(found[1].NickName, "Me");
  EXPECT_EQ(found[1].TeamName, "Cats");
  EXPECT_EQ(found[2].UserId, 3);
  players.UpdateFromBackend({}, LeaderboardType::Global);
  EXPECT_EQ(players.CountAll(), 1);
}

TEST_F(Leaderboards, UpdateTeamScoresWhenMembersChange) {
  TeamLeaderboardDAO& teams = Data.Teams;
  teams.UpdateFromBackend({.teamList = {{.id = 7, .name = "Cats", .score = 500}, {.id = 8, .score = 520}}},
                          LeaderboardType::Global);
  teams.UpdateFromBackend({.teamList = {{.id = 7, .score = 500}}}, LeaderboardType::Local);
  teams.UpdateUserTeamIfPossible(7, 50);
  EXPECT_EQ(teams.GetLeaderBoardEntries(LeaderboardType::Global)[0].Name, "Cats");
  EXPECT_EQ(teams.GetLeaderBoardEntries(LeaderboardType::Local)[0].Score, 550);
  EXPECT_FALSE(teams.UpdateTeamScoreIfPossibleInAllLeaderboards(7, 550));
  EXPECT_TRUE(teams.UpdateTeamScoreIfPossibleInAllLeaderboards(7, 551));
}

TEST_F(Leaderboards, StoreWhichStarsTheTeamChestHasShown) {
  TeamChestDao& chest = Data.TeamChest;
  wire::TcStatusResponseMessage reply{.status = 1, .eventId = 42, .progress = 17};
  reply.teamInfo = wire::TeamInfo{.name = "Cats"};
  reply.teamMembers = {{.nick = "Me", .Id = 1}, {.nick = "You", .Id = 2}};
  reply.chestMembers = {{.id = 1, .progress = 5}, {.id = 99, .progress = 5}};
  const auto stored = [&] {
    return Data.Database.ExecuteQuery(
        "select userId, nickName, lastStarCount, currentStarCount, status from TeamChest order by userId");
  };
  chest.UpdateAllFromBackend(reply);
  EXPECT_EQ(stored(), (DataTable{{-42, "Cats", 17, 17, 1}, {1, "Me", 5, 5, 0}, {2, "You", 0, 0, 0}}));
  chest.IncrementUserStarCount(1, 42, 3);
  EXPECT_EQ(stored(), (DataTable{{-42, "Cats", 17, 20, 1}, {1, "Me", 5, 8, 0}, {2, "You", 0, 0, 0}}));
  reply.progress = 21;
  chest.UpdateAllFromBackend(reply);
  EXPECT_EQ(chest.GetTeamChestEntity(42)->LastStarCount, 17);
  EXPECT_EQ(chest.GetTeamChestEntity(42)->CurrentStarCount, 21);
  EXPECT_EQ(chest.GetTeamChestMembers(42).size(), 2u);
  chest.UpdateLastStarCountsWithCurrentOnes();
  EXPECT_EQ(chest.GetTeamChestEntity(42)->LastStarCount, 21);
  EXPECT_FALSE(chest.GetTeamChestEntity(43));
}

}  // namespace
}  // namespace game
